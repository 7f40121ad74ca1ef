/*
 * Shows chapter, reputation and evidence count above the story, and opens the phone and the
 * dossier. It holds no state: each button hands an action to `run`, and the new panel or numbers
 * arrive with the next render.
 */
import { Smartphone } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';
import { type Action, open } from './rules/actions.ts';
import type { AccusationState } from './state.ts';

const CHIP = 'glass inline-flex h-9 items-center gap-1 rounded-full px-3 text-xs font-bold whitespace-nowrap';

/**
 * Both limits are exclusive: 71 is green, 70 and 41 are amber, and 40 is red.
 */
function colorOf(reputation: number): string {
  if (reputation > 70) return 'text-green';
  return reputation > 40 ? 'text-amber' : 'text-red-soft';
}

/** Keeps the focus off the buttons, where Space would press them. */
const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();

/**
 * Cancelling mousedown only stops the focus from moving, so the click still arrives. The evidence
 * number counts the collected ids, which `collect` keeps free of duplicates, and not the entries
 * the dossier manages to list.
 */
export function StatusBar({ state, run }: { state: AccusationState; run(action: Action): void }) {
  return (
    <>
      <span className={cx(CHIP, 'sideways:hidden')}>Accusation · Ch. {state.chapter}</span>
      <button
        type="button"
        title="Open Phone & VavezOvo"
        aria-label="Open Phone & VavezOvo"
        onMouseDown={keepFocus}
        onClick={() => run(open('phone'))}
        className="glass touch-target grid size-9 place-items-center rounded-full"
      >
        <Smartphone aria-hidden size={18} />
        <span aria-hidden className="absolute top-0.5 right-0.5 size-2 rounded-full bg-red motion-safe:animate-pulse" />
      </button>
      <div className="flex basis-full flex-wrap justify-end gap-1.5 sideways:basis-auto">
        <span className={CHIP}>
          Reputation: <span className={cx('tabular-nums', colorOf(state.reputation))}>{state.reputation}%</span>
        </span>
        <button type="button" onMouseDown={keepFocus} onClick={() => run(open('dossier'))} className={cx(CHIP, 'touch-target')}>
          Evidence ({state.evidenceCollected.length})
        </button>
      </div>
    </>
  );
}
