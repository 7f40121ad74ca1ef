import { Play } from 'lucide-react';
import { useState } from 'react';
import { isVideoUrl } from '#/services/lib/isVideoUrl.ts';
import { cx } from '../helpers/cx.ts';
import { FALLBACK } from '../people/Avatar.tsx';

interface MediaThumbProps {
  src: string;
  /** An image to show instead of loading the video. */
  poster?: string | null;
  /** Needed when the URL does not reveal the kind, as with object URLs. */
  kind?: 'image' | 'video';
  alt?: string;
  /** Sets the size and corner radius. */
  className?: string;
}

/** A thumbnail of an image or of a video's first frame, cropped to fill its box. */
export function MediaThumb({ src, poster, kind, alt = '', className }: MediaThumbProps) {
  const isVideo = kind ? kind === 'video' : isVideoUrl(src);
  const imageUrl = poster || src;
  const [failedUrl, setFailedUrl] = useState<string>();
  const fill = 'absolute inset-0 size-full object-cover';
  return (
    <div className={cx('relative overflow-hidden bg-card', className)}>
      {isVideo && !poster ? (
        // The fragment makes phones show a frame without playing the video.
        <video src={`${src}#t=0.1`} muted playsInline preload="metadata" aria-label={alt || 'Video'} className={fill} />
      ) : (
        <img
          src={imageUrl && imageUrl !== failedUrl ? imageUrl : FALLBACK}
          alt={alt}
          loading="lazy"
          decoding="async"
          draggable={false}
          referrerPolicy="no-referrer"
          onError={() => setFailedUrl(imageUrl)}
          className={fill}
        />
      )}
      {isVideo && <Play aria-hidden size={16} className="absolute top-2 right-2 fill-white text-white drop-shadow-md" />}
    </div>
  );
}
