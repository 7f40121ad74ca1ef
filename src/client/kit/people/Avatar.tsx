import { type ReactNode, useState } from 'react';
import { cx } from '../helpers/cx.ts';

const FALLBACK = '/kelumi-logo.png';

interface AvatarProps {
  src?: string | null;
  /** Names the picture for a screen reader; leave it out beside the written name. */
  name?: string;
  size?: number;
  /** The bright ring of somebody with something new. */
  ring?: boolean;
  /** The green dot of somebody who is there now. */
  online?: boolean;
  /** A moving picture in place of `src`. */
  children?: ReactNode;
  className?: string;
}

export function Avatar({ src, name = '', size = 40, ring = false, online = false, children, className }: AvatarProps) {
  const [broken, setBroken] = useState<string>();
  const shown = src && src !== broken ? src : FALLBACK;
  const look = cx('size-full rounded-full bg-raised object-cover', ring && 'border-[2.5px] border-ground');
  return (
    <span
      className={cx(
        'relative inline-block shrink-0 rounded-full',
        ring && 'bg-linear-to-tr from-amber via-orange to-red p-[2.5px]',
        className,
      )}
      style={{ width: size, height: size }}
    >
      {children ? (
        <span className={cx(look, 'block overflow-hidden')}>{children}</span>
      ) : (
        <img
          src={shown}
          alt={name}
          width={size}
          height={size}
          draggable={false}
          referrerPolicy="no-referrer"
          onError={() => setBroken(shown)}
          className={look}
        />
      )}
      {online && (
        <span
          role="img"
          aria-label="Active now"
          className="absolute right-0 bottom-0 size-[28%] max-w-3.5 max-h-3.5 rounded-full bg-green ring-2 ring-ground"
        />
      )}
    </span>
  );
}
