import { useEffect, useRef, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { FailedMedia } from './FailedMedia.tsx';
import { LoadingMedia } from './LoadingMedia.tsx';
import { MEDIA_FILTERS } from './mediaRules.ts';

/** URLs that have loaded on this page. A remounted card shows them without a placeholder. */
const loadedFeedImages = new Set<string>();

const MAX_RETRY_MS = 60_000;

interface FeedPictureProps {
  url: string;
  alt: string;
  filter?: string;
  /** With the data saver on, the picture is not requested until this is true. */
  isRendered: boolean;
  onMeasured(width: number, height: number): void;
}

/** Fills the media box. Use the URL as its `key`. */
export function FeedPicture({ url, alt, filter, isRendered, onMeasured }: FeedPictureProps) {
  const isDataSaverOn = useDataSaver();
  const [isLoaded, setIsLoaded] = useState(() => loadedFeedImages.has(url));
  /** The picture fades in only if its placeholder is on screen. */
  const [shouldFadeIn, setShouldFadeIn] = useState(false);
  const src = resolveMediaUrl(url);
  const [hasFailed, setHasFailed] = useState(false);
  const retryAfterMs = useRef(1000);
  useEffect(() => {
    if (!hasFailed) return;
    const retry = () => setHasFailed(false);
    // A weak network never reports being offline, and requests still fail just after the network has returned.
    retryAfterMs.current = Math.min(2 * retryAfterMs.current, MAX_RETRY_MS);
    const timer = setTimeout(retry, retryAfterMs.current);
    window.addEventListener('online', retry);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('online', retry);
    };
  }, [hasFailed]);
  const markLoaded = () => {
    loadedFeedImages.add(url);
    setIsLoaded(true);
  };
  if (hasFailed || !src) return <FailedMedia kind="picture" />;
  return (
    <>
      {!isLoaded && isRendered && <LoadingMedia onVisibilityChange={setShouldFadeIn} />}
      {(isRendered || isLoaded || !isDataSaverOn) && (
        <img
          // A cached picture can finish loading before `onLoad` is attached.
          ref={(picture) => {
            if (!isLoaded && picture?.complete && picture.naturalWidth > 0) markLoaded();
          }}
          src={src}
          alt={alt}
          loading={isDataSaverOn ? 'lazy' : 'eager'}
          decoding="async"
          draggable={false}
          referrerPolicy="no-referrer"
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            onMeasured(naturalWidth, naturalHeight);
            markLoaded();
          }}
          onError={() => setHasFailed(true)}
          style={{ filter: MEDIA_FILTERS[filter ?? ''] }}
          className={cx(
            'absolute inset-0 size-full object-cover',
            shouldFadeIn && 'transition-opacity duration-150',
            !isLoaded && 'opacity-0',
          )}
        />
      )}
    </>
  );
}
