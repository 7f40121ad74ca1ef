/*
 * Renders the top of the comments drawer, with its title and the choice of sort order. It holds no
 * state: the parent supplies the current mode and receives each choice through onSort.
 */
import { Clock, Heart, History, Search } from 'lucide-react';
import { Chips, cx } from '#/client/kit/index.ts';
import type { SortMode } from './commentTree.ts';

/**
 * The satisfies clause checks the modes against SortMode, while as const keeps them as literals,
 * so the value given to onChange stays a sort mode and not a plain string.
 */
const SORTS = [
  { mode: 'most_recent', label: 'Most Recent', icon: Clock },
  { mode: 'most_liked', label: 'Most Liked', icon: Heart },
  { mode: 'oldest', label: 'Oldest', icon: History },
] as const satisfies { mode: SortMode; label: string; icon: typeof Clock }[];

interface CommentsHeaderProps {
  title: string;
  sortMode: SortMode;
  /** Leaves room for the sheet's close button. */
  hasCloseButton: boolean;
  /**
   * Receives the label too, so the caller can name the order in its message without a table of its
   * own.
   */
  onSort(mode: SortMode, label: string): void;
}

export function CommentsHeader({ title, sortMode, hasCloseButton, onSort }: CommentsHeaderProps) {
  // The chip options rename icon to Icon because JSX treats a lowercase tag as an HTML element.
  // The chips come from SORTS, so the label lookup finds its entry, and the empty fallback merely
  // satisfies the type of find.
  return (
    <>
      <div className={cx('flex h-10 items-center gap-3', hasCloseButton && 'pr-9')}>
        <p className="shrink-0 text-lg font-extrabold text-white">{title}</p>
        <p className="ml-auto flex min-w-0 items-center gap-1.5 rounded-full bg-card px-3 py-1 text-xs text-muted">
          <span className="truncate">
            Search: <b className="font-semibold text-soft">what happened to the guard com...</b>
          </span>
          <Search aria-hidden size={13} className="shrink-0" />
        </p>
      </div>
      <Chips
        label="Sort comments"
        value={sortMode}
        options={SORTS.map(({ mode, label, icon: Icon }) => ({
          value: mode,
          label: (
            <>
              <Icon aria-hidden size={13} />
              {label}
            </>
          ),
        }))}
        onChange={(mode) => onSort(mode, SORTS.find((sort) => sort.mode === mode)?.label ?? '')}
        className="-mx-4 -mt-1 -mb-3 px-4 py-1.5 *:relative *:h-8 *:px-3 *:text-xs *:before:absolute *:before:inset-x-0 *:before:-inset-y-1.5"
      />
    </>
  );
}
