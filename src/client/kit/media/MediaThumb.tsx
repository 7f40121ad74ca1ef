import { Play } from 'lucide-react';
import { useState } from 'react';
import { isVideoUrl } from '#/services/lib/isVideoUrl.ts';
import { cx } from '../helpers/cx.ts';

interface MediaThumbProps {
  src: string;
  /** The still of a clip, shown in its place. */
  poster?: string | null;
  /** Where the address alone does not tell. */
  kind?: 'image' | 'video';
  alt?: string;
  /** Sizes and radius. */
  className?: string;
}

/** A picture, or the first moment of a clip, that fills its box. */
export function MediaThumb({ src, poster, kind, alt = '', className }: MediaThumbProps) {
  const isVideo = kind ? kind === 'video' : isVideoUrl(src);
  const picture = poster || src;
  const [broken, setBroken] = useState<string>();
  const fill = 'absolute inset-0 size-full object-cover';
  return (
    <div className={cx('relative overflow-hidden bg-card', className)}>
      {isVideo && !poster ? (
        // The fragment makes phones draw a frame before the clip plays.
        <video src={`${src}#t=0.1`} muted playsInline preload="metadata" aria-label={alt || 'Video'} className={fill} />
      ) : (
        <img
          src={picture === broken ? '/kelumi-logo.png' : picture}
          alt={alt}
          loading="lazy"
          decoding="async"
          draggable={false}
          referrerPolicy="no-referrer"
          onError={() => setBroken(picture)}
          className={fill}
        />
      )}
      {isVideo && <Play aria-hidden size={16} className="absolute top-2 right-2 fill-white text-white drop-shadow-md" />}
    </div>
  );
}
