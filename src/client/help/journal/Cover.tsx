/*
 * Shows an article's picture in a fixed 8:5 box, or the journal's name when there is no usable
 * address or the picture fails to load.
 */
import { useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { pictureUrl } from './untrusted.ts';

interface CoverProps {
  url?: string;
  alt: string;
  /** Loads with the page instead of when it scrolls into view. */
  eager?: boolean;
  className?: string;
}

export function Cover({ url, alt, eager, className }: CoverProps) {
  // Remembers which address failed instead of a plain flag: a new `url` is tried at once without a
  // reset, while the broken one stays on the fallback.
  const [failedUrl, setFailedUrl] = useState<string>();
  const src = pictureUrl(url);
  return (
    <div className={cx('aspect-8/5 overflow-hidden bg-card', className)}>
      {src && src !== failedUrl ? (
        <img
          src={src}
          alt={alt}
          width={1200}
          height={750}
          loading={eager ? 'eager' : 'lazy'}
          decoding="async"
          onError={() => setFailedUrl(src)}
          className="size-full object-cover transition-transform duration-300 ease-out group-hover:scale-[1.02]"
        />
      ) : (
        <div className="glow grid size-full place-items-center text-lg font-extrabold tracking-[0.16em] text-white">KELUMI JOURNAL</div>
      )}
    </div>
  );
}
