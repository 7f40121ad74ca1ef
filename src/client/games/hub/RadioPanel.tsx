/*
 * Lists the race's radio stations in a sheet, for information only: no row can be tapped. The
 * parent owns the open state, and both the sheet's own closing and the "Done" button go through
 * `onClose`.
 */
import { Radio } from 'lucide-react';
import { Button, IconDisc, Sheet } from '#/client/kit/index.ts';
import { STATIONS } from '../race/sound/stations.ts';

/**
 * Built once, when the module loads. A station without a listing adds an empty list, which
 * vanishes in the flattening.
 */
const LISTINGS = Object.values(STATIONS).flatMap(({ listing }) => listing ?? []);

/** Presents the stations that play in the race. */
export function RadioPanel({ open, onClose }: { open: boolean; onClose(): void }) {
  // Station names are the row keys, so two listings must not share one.
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title="In-Cab Radio Stations"
      closeLabel="Close"
      glow
      footer={
        <Button variant="accent" fullWidth onClick={onClose}>
          Done
        </Button>
      }
    >
      <p className="text-sm text-soft">
        Procedural African radio stations that stream directly inside your hovercraft cab. Tap the 'MIX' button while hovering:
      </p>
      <ul className="mt-2 divide-y divide-hairline">
        {LISTINGS.map(({ name, genre, tempo, description }) => (
          <li key={name} className="flex items-center gap-3 py-3">
            <IconDisc icon={Radio} />
            <div className="min-w-0 flex-1">
              <p className="font-bold text-white">{name}</p>
              <p className="text-xs text-amber">{`${genre} · ${tempo}`}</p>
              <p className="text-sm text-soft">{description}</p>
            </div>
            <span className="rounded-full bg-raised px-2.5 py-1 text-xs font-bold text-soft">Built-in</span>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
