/*
 * Shared pieces for the picker's tabs: the classes of the scrolling body, a centred note and a row
 * of category buttons. The row holds no state; the parent passes the selected id and changes it in
 * onSelect.
 */
import type { ReactNode } from 'react';
import { centreInRow, cx, type Icon } from '#/client/kit/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';

/** The scrolling part of a tab. */
export const TAB_BODY = 'min-h-0 flex-1 overflow-y-auto overscroll-contain px-3 pb-2';

export const TabNote = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-col items-center gap-2 px-6 py-8 text-center text-sm text-muted">{children}</div>
);

interface CategoryBarProps {
  categories: readonly { id: string; name: string; icon: Icon }[];
  selected: string;
  onSelect(id: string): void;
}

/**
 * Only the selected button carries the centreInRow ref, so React calls it with that button when it
 * first appears and whenever the selection moves to another one.
 */
export function CategoryBar({ categories, selected, onSelect }: CategoryBarProps) {
  return (
    <div className="scroll-row shrink-0 border-t border-hairline px-2">
      {categories.map(({ id, name, icon: IconComponent }) => (
        <button
          key={id}
          ref={id === selected ? centreInRow : undefined}
          type="button"
          title={name}
          aria-label={name}
          aria-pressed={id === selected}
          onClick={() => {
            triggerHaptic();
            // Runs for the selected category too, so the parent must accept the same id again.
            onSelect(id);
          }}
          className={cx(
            'grid h-11 min-w-8 flex-1 place-items-center rounded-card -outline-offset-2!',
            id === selected ? 'text-amber' : 'text-muted hover:text-white',
          )}
        >
          <IconComponent aria-hidden size={19} />
        </button>
      ))}
    </div>
  );
}
