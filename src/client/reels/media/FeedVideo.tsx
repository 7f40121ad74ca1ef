import { type ComponentProps, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { cx } from '#/client/kit/index.ts';
import { releaseSource } from '#/services/lib/index.ts';

/** iPhones only allow sound from an element that a tap has started before, so the whole feed plays in this one. */
const feedVideo = document.createElement('video');
feedVideo.loop = true;
feedVideo.disableRemotePlayback = true;
feedVideo.setAttribute('controlslist', 'nodownload noremoteplayback');
feedVideo.className = 'size-full [object-fit:inherit]';

interface FeedVideoProps extends Omit<ComponentProps<'div'>, 'ref' | 'children'> {
  ref: Ref<HTMLVideoElement>;
  reelId: string;
}

/**
 * Takes the feed's video element while mounted; render it for one reel at a time, and control the element with
 * `useManagedVideo`. Media events do not bubble, so listen to them with the `…Capture` props.
 */
export function FeedVideo({ ref, reelId, className, ...rest }: FeedVideoProps) {
  const place = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => feedVideo, []);
  useLayoutEffect(() => {
    feedVideo.dataset.reelId = reelId;
    place.current?.append(feedVideo);
    return () => {
      // Before the next reel shows the element, which would otherwise flash this one's last frame.
      releaseSource(feedVideo);
      feedVideo.remove();
    };
  }, [reelId]);
  return <div {...rest} ref={place} className={cx('pointer-events-none', className)} />;
}
