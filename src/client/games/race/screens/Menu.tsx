/*
 * Draws the start screen: title, picture, the current choice of chassis and slogan, and the
 * buttons that lead on. The choice is read from the session's store, the one the garage writes to,
 * so it is up to date when the garage closes. Launching acts on the session directly, while the
 * garage, the records and leaving are callbacks for the parent to handle.
 */
import { Trophy, Warehouse } from 'lucide-react';
import { Button } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { launch, type RaceSession } from '../play/session.ts';
import type { Chassis } from '../rules/run.ts';
import { Cover } from './Cover.tsx';

/**
 * The `Record` type makes a missing chassis a type error. The garage keeps its own labels, so a
 * renamed chassis must be changed in both places.
 */
const NAMES: Record<Chassis, string> = {
  hover_danfo: 'Futuristic Hover Danfo',
  hover_keke: 'Anti-Grav Keke',
  hover_speeder: 'Getaway Speeder',
};

interface MenuProps {
  session: RaceSession;
  onOpenGarage(): void;
  onOpenRecords(): void;
  onClose(): void;
}

/**
 * The launch button takes the focus when the menu appears, so Enter starts a run at once. The
 * picture is hidden below a height of 560px to leave room for the buttons, and the key hints
 * appear only where the main pointer is precise, such as a mouse.
 */
export function Menu({ session, onOpenGarage, onOpenRecords, onClose }: MenuProps) {
  const { chassis, slogan } = useStore(session.store, ({ chassis, slogan }) => ({ chassis, slogan }));
  return (
    <Cover session={session}>
      <header className="text-center">
        <p className="mx-auto w-fit rounded-full bg-black/45 px-3 py-1 text-xs font-bold text-amber">Futuristic 3D Lagos Pursuit</p>
        <h2 className="mt-2 text-2xl font-extrabold text-white">ZOVOD IVODOZUZOZ</h2>
        <p className="text-sm font-semibold text-soft">Tireless Hover Pursuit · 3,000M</p>
      </header>
      <figure className="overflow-hidden rounded-media bg-black/65 ring-1 ring-white/15 [@media(height<560px)]:hidden">
        <img
          src="/games/race-cover.jpg"
          alt="Flying Tireless Danfo"
          width={960}
          height={540}
          className="block aspect-video w-full object-cover"
        />
        <figcaption className="px-3 py-2 text-center text-xs font-semibold text-balance text-soft">
          Jet-Powered Hover Danfo · Dodge Hawkers · Reach Sanctuary
        </figcaption>
      </figure>
      <section className="flex items-center gap-3 rounded-card bg-black/55 p-3.5 text-left ring-1 ring-white/10">
        <div className="min-w-0 flex-1">
          <p className="text-xs text-muted">Selected Hovercraft</p>
          <h3 className="font-extrabold text-white">{NAMES[chassis]}</h3>
          <p className="text-xs text-soft">
            No Tires · Twin Jet Engines · Slogan: <span className="whitespace-nowrap">"{slogan}"</span>
          </p>
        </div>
        <Button icon={Warehouse} size="small" onClick={onOpenGarage}>
          Garage
        </Button>
      </section>
      <div className="flex flex-col gap-2.5">
        <Button autoFocus variant="accent" size="large" fullWidth onClick={() => launch(session)}>
          Launch Pursuit (Survive 3,000m)
        </Button>
        <p className="hidden text-center text-xs font-semibold text-soft pointer-fine:block">
          Arrows or WASD drive · J hops · Space drifts · H honks · P pauses
        </p>
        <Button icon={Trophy} fullWidth onClick={onOpenRecords}>
          Sanctuary Records
        </Button>
        <Button variant="quiet" fullWidth onClick={onClose}>
          Back to arcades
        </Button>
      </div>
    </Cover>
  );
}
