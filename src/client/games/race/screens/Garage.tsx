/*
 * Lets the player choose a chassis and a slogan in a dialog. Both lists work the same way: a click
 * writes the choice to the session's store, and the store's new value marks the pressed button.
 * The dialog keeps no draft, so the confirm button and the dialog's own close both just call
 * `onClose`, and closing undoes nothing.
 */
import { Button, Dialog } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { RaceSession } from '../play/session.ts';
import type { Chassis } from '../rules/run.ts';
import { SLOGANS } from '../world/lettering.ts';

/**
 * Each `id` is the value written to the store and also the picture's file name: `hover_keke` loads
 * `/games/hover_keke.png`. A new chassis needs its picture under that name.
 */
const CHASSIS: { id: Chassis; label: string; description: string }[] = [
  { id: 'hover_danfo', label: 'Hover Danfo', description: 'Twin Jet Engines' },
  { id: 'hover_keke', label: 'Anti-Grav Keke', description: 'Tri-Thruster' },
  { id: 'hover_speeder', label: 'Getaway Speeder', description: 'Dual Plasma' },
];

/**
 * The pressed look follows `aria-pressed`, so what is seen and what a screen reader announces come
 * from one comparison.
 */
const CHOICE = 'selectable px-2.5 py-3 text-center text-sm font-bold text-soft active:scale-97 aria-pressed:text-white';

interface GarageProps {
  session: RaceSession;
  isOpen: boolean;
  onClose(): void;
}

/** A choice takes effect at once. */
export function Garage({ session: { store }, isOpen, onClose }: GarageProps) {
  const { chassis, slogan } = useStore(store, ({ chassis, slogan }) => ({ chassis, slogan }));
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      title="Futuristic Hover Garage"
      closeLabel="Close"
      size="wide"
      actions={
        <Button variant="accent" onClick={onClose}>
          Confirm Setup
        </Button>
      }
    >
      <h3 className="mt-4 mb-2 text-sm font-semibold text-muted">Tireless Chassis</h3>
      <div className="grid grid-cols-3 gap-2">
        {CHASSIS.map(({ id, label, description }) => (
          <button key={id} type="button" aria-pressed={id === chassis} onClick={() => store.set({ chassis: id })} className={CHOICE}>
            <img src={`/games/${id}.png`} alt="" width={200} height={140} className="mb-1.5 w-full" />
            {label}
            <span className="block text-xs font-medium text-muted">{description}</span>
          </button>
        ))}
      </div>
      <h3 className="mt-5 mb-2 text-sm font-semibold text-muted">Slogan / Plate</h3>
      <div className="grid grid-cols-2 gap-2">
        {SLOGANS.map((text) => (
          <button key={text} type="button" aria-pressed={text === slogan} onClick={() => store.set({ slogan: text })} className={CHOICE}>
            "{text}"
          </button>
        ))}
      </div>
    </Dialog>
  );
}
