import { Avatar, cx } from '#/client/kit/index.ts';

interface PersonPictureProps {
  src?: string;
  size: number;
  hasRaisedHand?: boolean;
  /** Tooltip and accessible name of the hand. */
  handLabel?: string;
  className?: string;
}

/** A participant's avatar, or "?" if there is none, with a badge for a raised hand. */
export function PersonPicture({ src, size, hasRaisedHand, handLabel = 'Raised hand', className }: PersonPictureProps) {
  const placeholder = src ? undefined : (
    <span className="grid size-full place-items-center text-lg font-extrabold text-muted" style={{ fontSize: size * 0.4 }}>
      ?
    </span>
  );
  return (
    <span className={cx('relative inline-flex shrink-0', className)}>
      <Avatar src={src} size={size}>
        {placeholder}
      </Avatar>
      {hasRaisedHand && (
        <span
          role="img"
          aria-label={handLabel}
          title={handLabel}
          className="absolute -top-1 -right-1 grid size-6 place-items-center rounded-full bg-raised text-xs ring-2 ring-panel"
        >
          ✋
        </span>
      )}
    </span>
  );
}
