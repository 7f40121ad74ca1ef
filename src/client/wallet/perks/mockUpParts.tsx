/*
 * Holds the pieces that the perk mock-ups share: the outer frame, the tile style and the ways to
 * show a creator. `CreatorRow` builds on `VerifiedName` and leaves room for extra content at its
 * right end.
 */
import type { ReactNode } from 'react';
import { Avatar, cx, VerifiedBadge } from '#/client/kit/index.ts';

export const TILE = 'rounded-card bg-card p-3';

interface MockUpProps {
  /**
   * Without a title the whole header row is left out, and `aside` with it.
   */
  title?: string;
  /** Shown at the right of the title. */
  aside?: ReactNode;
  children: ReactNode;
}

export function MockUp({ title, aside, children }: MockUpProps) {
  return (
    <div className="mx-auto flex max-w-96 flex-col gap-2.5 overflow-hidden rounded-media bg-ground p-3.5 text-sm ring-1 ring-hairline">
      {title && (
        <div className="flex items-center justify-between gap-2 text-2xs text-muted">
          <p className="font-extrabold tracking-wider text-amber uppercase">{title}</p>
          {aside}
        </div>
      )}
      {children}
    </div>
  );
}

/**
 * Hidden from assistive technology, so the caller has to print the name next to it. An empty name
 * gives an empty circle.
 */
export const Initial = ({ name, isAccent = true }: { name: string; isAccent?: boolean }) => (
  <span
    aria-hidden
    className={cx('grid size-9 shrink-0 place-items-center rounded-full font-extrabold', isAccent ? 'accent' : 'bg-raised text-white')}
  >
    {name[0]}
  </span>
);

/**
 * The badge is drawn unconditionally, so a name that should appear without one needs other markup.
 */
export const VerifiedName = ({ name }: { name: string }) => (
  <p className="flex items-center gap-1 font-bold text-white">
    {name} <VerifiedBadge size={13} />
  </p>
);

/**
 * `min-w-0` lets the middle column shrink below its text width; without it `truncate` could not
 * shorten a long line.
 */
export const CreatorRow = ({ avatar, name, line, children }: { avatar: string; name: string; line: string; children?: ReactNode }) => (
  <div className="flex items-center gap-2.5">
    <Avatar src={avatar} size={36} />
    <div className="min-w-0 flex-1">
      <VerifiedName name={name} />
      <p className="truncate text-xs text-muted">{line}</p>
    </div>
    {children}
  </div>
);

export const SAMPLE_CREATOR = { name: 'Lindiwe Dube', username: 'lindiwe', avatar: '/avatars/lindiwe.jpg' };
