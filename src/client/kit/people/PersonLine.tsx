import type { ReactNode } from 'react';
import { formatHandle } from '#/services/lib/format.ts';
import { cx } from '../helpers/cx.ts';
import { Avatar } from './Avatar.tsx';
import { VerifiedBadge } from './VerifiedBadge.tsx';

interface PersonLineProps {
  name: string;
  avatar?: string | null;
  /** A moving picture in place of `avatar`. */
  picture?: ReactNode;
  handle?: string;
  verified?: boolean;
  /** Stands behind the handle: "2h". */
  time?: string;
  /** A short mark behind the name: "Creator". */
  mark?: string;
  /** The second line. Without it the handle moves down there. */
  detail?: ReactNode;
  avatarSize?: number;
  ring?: boolean;
  online?: boolean;
  /** Makes picture and name one button that opens the person. */
  onOpen?(): void;
  /** Actions at the end of the line. */
  children?: ReactNode;
  className?: string;
}

export function PersonLine(props: PersonLineProps) {
  const { name, avatar, picture, handle, verified, time, mark, detail, avatarSize = 44, ring, online, onOpen, children, className } = props;
  const shownHandle = formatHandle(handle);
  // A long handle gives way to the time.
  const aside = (shownHandle || time) && (
    <span className="flex min-w-0 shrink-[2] text-sm text-muted">
      <span className="truncate">{shownHandle}</span>
      {time && (
        <span className="shrink-0 whitespace-pre">
          {shownHandle && ' · '}
          {time}
        </span>
      )}
    </span>
  );
  const person = (
    <>
      <Avatar src={avatar} size={avatarSize} ring={ring} online={online}>
        {picture}
      </Avatar>
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1.5">
          <span className="truncate font-bold text-white">{name}</span>
          {verified && <VerifiedBadge size={14} />}
          {mark && <span className="shrink-0 rounded-full bg-orange/20 px-2 text-xs font-bold text-amber">{mark}</span>}
          {detail && aside}
        </span>
        {detail ? <span className="block truncate text-sm text-muted">{detail}</span> : aside}
      </span>
    </>
  );
  const look = 'flex min-w-0 flex-1 items-center gap-3 text-left';
  return (
    <div className={cx('flex min-h-11 min-w-0 items-center gap-3', className)}>
      {onOpen ? (
        <button type="button" onClick={onOpen} className={cx(look, 'rounded-card')}>
          {person}
        </button>
      ) : (
        <div className={look}>{person}</div>
      )}
      {children}
    </div>
  );
}
