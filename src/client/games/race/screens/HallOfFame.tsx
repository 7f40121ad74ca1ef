/*
 * Shows a fixed list of racers in a dialog. The rows come straight from `RACERS`, without a store
 * or a request, and whoever renders the dialog owns `isOpen`. The dialog's own close and the
 * button share `onClose`.
 */
import { Button, DemoNote, Dialog } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { RACERS } from './records.ts';

/**
 * Rank is the position in `RACERS` plus one, so index 0 shows #1; time and score are not compared.
 * `handle` is the row's key and must stay unique.
 */
export function HallOfFame({ isOpen, onClose }: { isOpen: boolean; onClose(): void }) {
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      title="Sanctuary Hall of Fame"
      closeLabel="Close the hall of fame"
      size="wide"
      actions={<Button onClick={onClose}>Close</Button>}
    >
      <ol className="mt-3 divide-y divide-hairline">
        {RACERS.map(({ name, handle, time, score, vehicle }, index) => (
          <li key={handle} className="flex items-center gap-3 py-3">
            <span className="w-8 text-xl font-extrabold text-amber tabular-nums">#{index + 1}</span>
            <span className="min-w-0 flex-1">
              <span className="block font-bold text-white">{name}</span>
              <span className="block text-sm text-muted">
                {formatHandle(handle)} · {vehicle}
              </span>
            </span>
            <span className="text-right tabular-nums">
              <span className="block font-bold text-white">{time}</span>
              <span className="block text-sm text-muted">{score}</span>
            </span>
          </li>
        ))}
      </ol>
      <DemoNote className="mt-2">Demonstration: these racers are made up.</DemoNote>
    </Dialog>
  );
}
