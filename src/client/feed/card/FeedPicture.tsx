import { useState } from 'react';
import { cx, Skeleton, Spinner } from '#/client/kit/index.ts';
import { postJellyPic } from '#/client/shared/demo/pictures.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { MEDIA_FILTERS } from './mediaRules.ts';

/** Addresses that were shown, or failed, on this page: a card that comes back draws them at once. */
const loadedFeedImages = new Set<string>();

interface FeedPictureProps {
  url: string;
  alt: string;
  filter?: string;
  onMeasured(width: number, height: number): void;
}

/** Fills the media box. Give it a `key` of its address. */
export function FeedPicture({ url, alt, filter, onMeasured }: FeedPictureProps) {
  const isSaving = useDataSaver();
  const [isLoaded, setIsLoaded] = useState(() => loadedFeedImages.has(url));
  const [src, setSrc] = useState(() => resolveMediaUrl(url) || postJellyPic);
  const showNow = () => {
    loadedFeedImages.add(url);
    setIsLoaded(true);
  };
  return (
    <>
      {!isLoaded && (
        <div className="absolute inset-0 grid place-items-center">
          <Skeleton className="absolute inset-0" />
          <Spinner className="text-muted" />
        </div>
      )}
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
        className={cx('absolute inset-0 size-full object-cover transition-opacity duration-150', !isLoaded && 'opacity-0')}
      />
    </>
  );
}
