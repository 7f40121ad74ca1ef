import type { ReactNode } from 'react';
import { formatHandle } from '#/services/lib/format.ts';
import { cx } from '../helpers/cx.ts';
import { Avatar } from './Avatar.tsx';
import { VerifiedBadge } from './VerifiedBadge.tsx';

interface PersonLineProps {
  name: string;
  avatar?: string | null;
  /** Rendered instead of the `avatar` image, for example a video. */
  avatarContent?: ReactNode;
  handle?: string;
  verified?: boolean;
  /** Shown after the handle, such as "2h". */
  time?: string;
  /** A short tag after the name, such as "Creator". */
  badge?: string;
  /** The second line. Without it, the handle takes that line. */
  detail?: ReactNode;
  avatarSize?: number;
  ring?: boolean;
  online?: boolean;
  /** Makes the avatar and name one button. */
  onOpen?(): void;
  /** Actions at the end of the line. */
  children?: ReactNode;
  className?: string;
}

export function PersonLine(props: PersonLineProps) {
  const {
    name,
    avatar,
    avatarContent,
    handle,
    verified,
    time,
    badge,
    detail,
    avatarSize = 44,
    ring,
    online,
    onOpen,
    children,
    className,
  } = props;
  const shownHandle = formatHandle(handle);
  // The handle is truncated before the name, and both so that the time stays visible. With very large text, only the name has room beside it.
  const hiddenIfNarrow = detail ? 'max-[21rem]:hidden' : undefined;
  const meta = (
    <>
      {shownHandle && <span className={cx('shrink-9999 truncate text-sm text-muted', hiddenIfNarrow)}>{shownHandle}</span>}
      {time && (
        <span className={cx('shrink-0 text-sm whitespace-pre text-muted', Boolean(shownHandle && detail) && '-ml-1.5 max-[21rem]:ml-0')}>
          {shownHandle && <span className={hiddenIfNarrow}> · </span>}
          {time}
        </span>
      )}
    </>
  );
  const person = (
    <>
      <Avatar src={avatar} person={name} size={avatarSize} ring={ring} online={online}>
        {avatarContent}
      </Avatar>
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1.5">
          <span dir="auto" className="truncate font-bold text-white max-[21rem]:wrap-normal max-[21rem]:whitespace-normal">
            {name}
          </span>
          {verified && <VerifiedBadge size={14} />}
          {badge && <span className="shrink-0 rounded-full bg-orange/20 px-2 text-xs font-bold text-amber">{badge}</span>}
          {detail && meta}
        </span>
        {detail ? (
          <span dir="auto" className="block truncate text-left text-sm text-muted">
            {detail}
          </span>
        ) : (
          <span className="flex">{meta}</span>
        )}
      </span>
    </>
  );
  const rowClassName = 'flex min-w-0 flex-1 items-center gap-3 text-left max-[21rem]:min-w-[min(100%,6.5rem)]';
  return (
    <div className={cx('flex min-h-11 min-w-0 items-center gap-3 max-[21rem]:flex-wrap', className)}>
      {onOpen ? (
        <button type="button" onClick={onOpen} className={cx(rowClassName, 'rounded-card')}>
          {person}
        </button>
      ) : (
        <div className={rowClassName}>{person}</div>
      )}
      {children}
    </div>
  );
}
