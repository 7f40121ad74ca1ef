/*
 * Shows one opened photo or video of a comment at full screen, and stays closed while there is no
 * media. The parent owns that state, so closing just reports back through the callback.
 */
import { FullScreen, useManagedVideo } from '#/client/kit/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { VideoFailure } from '../video/VideoFailure.tsx';
import type { OpenedMedia } from './drawer.ts';

interface CommentMediaLightboxProps {
  media: OpenedMedia | undefined;
  onClose(): void;
}

export function CommentMediaLightbox({ media, onClose }: CommentMediaLightboxProps) {
  const mediaClass = 'relative max-h-full max-w-full rounded-media';
  return (
    <FullScreen
      open={media !== undefined}
      onClose={onClose}
      title={media?.type === 'video' ? 'Comment Video 🎥' : 'Comment Photo 📸'}
      fullWidth
    >
      <div className="relative flex h-full items-center justify-center">
        <button type="button" tabIndex={-1} aria-hidden onClick={onClose} className="absolute -inset-x-5 inset-y-0 cursor-default" />
        {media?.type === 'video' && <LightboxVideo media={media} className={mediaClass} />}
        {media?.type === 'image' && (
          <img src={resolveMediaUrl(media.url)} alt="Expanded comment media" referrerPolicy="no-referrer" className={mediaClass} />
        )}
      </div>
    </FullScreen>
  );
}

/**
 * A component of its own, because hooks cannot be called conditionally: the managed video exists
 * only while a video is open.
 */
function LightboxVideo({ media, className }: { media: OpenedMedia; className: string }) {
  // The preview passes a URL that it has already resolved, so resolveMediaUrl must accept its own
  // results. Sound is on here, unlike in the preview.
  const video = useManagedVideo({ src: resolveMediaUrl(media.url), playing: true, muted: false });
  return (
    <>
      <video ref={video} controls loop preload="auto" poster={media.poster && resolveMediaUrl(media.poster)} className={className} />
      <VideoFailure video={video} />
    </>
  );
}
