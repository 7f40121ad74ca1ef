import { type ReactNode, useState } from 'react';
import { knownPicture } from '#/services/lib/knownPicture.ts';
import { cx } from '../helpers/cx.ts';

/** Stands in for a picture that is missing or does not load. */
export const FALLBACK = '/kelumi-logo.png';

interface AvatarProps {
  src?: string | null;
  /** The alt text. Omit it when the name is shown next to the avatar. */
  name?: string;
  /** Whose initials replace a picture that is not shown because of its host. */
  person?: string;
  size?: number;
  /** Adds the gradient ring that marks new content. */
  ring?: boolean;
  /** Adds the green presence dot. */
  online?: boolean;
  /** Rendered instead of the `src` image, for example a video. */
  children?: ReactNode;
  className?: string;
}

/** "AO" for "Ada Ngozi Obi". */
function initialsOf(person: string): string {
  const letters = person.split(/\s+/).map(([first = '']) => first.toUpperCase());
  return letters.length > 1 ? `${letters[0]}${letters.at(-1)}` : letters.join('');
}

export function Avatar({ src, name = '', person, size = 40, ring = false, online = false, children, className }: AvatarProps) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const pictureUrl = knownPicture(src);
  const imageUrl = pictureUrl && pictureUrl !== failedUrl ? pictureUrl : FALLBACK;
  const imageClassName = cx('size-full rounded-full bg-raised object-cover', ring && 'border-[2.5px] border-ground');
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
        <span className={cx(imageClassName, 'block overflow-hidden')}>{children}</span>
      ) : src && !pictureUrl && person ? (
        <span aria-hidden className={cx(imageClassName, 'grid place-items-center font-bold text-soft')} style={{ fontSize: size * 0.4 }}>
          {initialsOf(person)}
        </span>
      ) : (
        <img
          src={imageUrl}
          alt={name}
          width={size}
          height={size}
          draggable={false}
          referrerPolicy="no-referrer"
          // Also when the fallback fails: resetting this would retry the two in an endless loop.
          onError={() => setFailedUrl(src ?? undefined)}
          className={imageClassName}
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
