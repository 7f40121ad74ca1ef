import { useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { postJellyPic } from '#/services/demo/pictures.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { LoadingMedia } from './LoadingMedia.tsx';
import { MEDIA_FILTERS } from './mediaRules.ts';

/** Addresses that were shown, or failed, on this page: a card that comes back draws them at once. */
const loadedFeedImages = new Set<string>();

interface FeedPictureProps {
  url: string;
  alt: string;
  filter?: string;
  /** The data saver asks for nothing before. */
  isDrawn: boolean;
  onMeasured(width: number, height: number): void;
}

/** Fills the media box. Give it a `key` of its address. */
export function FeedPicture({ url, alt, filter, isDrawn, onMeasured }: FeedPictureProps) {
  const isSaving = useDataSaver();
  const [isLoaded, setIsLoaded] = useState(() => loadedFeedImages.has(url));
  /** Somebody looks at the empty box: only then does the picture fade in. */
  const [isAwaited, setIsAwaited] = useState(false);
  const [src, setSrc] = useState(() => resolveMediaUrl(url) || postJellyPic);
  const showNow = () => {
    loadedFeedImages.add(url);
    setIsLoaded(true);
  };
  return (
    <>
      {!isLoaded && isDrawn && <LoadingMedia onSeen={setIsAwaited} />}
      {(isDrawn || isLoaded || !isSaving) && (
        <img
          // A picture from the browser's store may be complete before anybody listens.
          ref={(picture) => {
            if (!isLoaded && picture?.complete && picture.naturalWidth > 0) showNow();
          }}
          src={src}
          alt={alt}
          loading={isSaving ? 'lazy' : 'eager'}
          decoding="async"
          draggable={false}
          referrerPolicy="no-referrer"
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            onMeasured(naturalWidth, naturalHeight);
            showNow();
          }}
          onError={() => {
            showNow();
            setSrc(postJellyPic);
          }}
          style={{ filter: MEDIA_FILTERS[filter ?? ''] }}
          className={cx(
            'absolute inset-0 size-full object-cover',
            isAwaited && 'transition-opacity duration-150',
            !isLoaded && 'opacity-0',
          )}
        />
      )}
    </>
  );
}
