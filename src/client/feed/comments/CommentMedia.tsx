/*
 * Turns the media fields of a comment into inline previews that open in the drawer's lightbox. The
 * comment is first reduced to a photo, a video and a sticker, and whichever of these has a URL is
 * rendered. Photos and stickers share one picture button, while videos go to the preview that
 * plays by itself. Opening goes through the drawer context, so this must render below its
 * provider.
 */
import type { PostComment } from '#/services/records.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { CommentVideoPreview } from './CommentVideoPreview.tsx';
import { useDrawer } from './drawer.ts';

/** Demo comments have one URL field per kind of media; server comments have `mediaUrl` and `mediaType`. */
function mediaOf({ imageUrl, videoUrl, stickerUrl, mediaUrl, mediaType }: PostComment) {
  // Uses || so that an empty dedicated field also falls back to the server pair. With only
  // mediaUrl set and mediaType 'gif', photo and video come out falsy and sticker gets the URL.
  return {
    photo: imageUrl || (mediaType === 'image' && mediaUrl),
    video: videoUrl || (mediaType === 'video' && mediaUrl),
    sticker: stickerUrl || ((mediaType === 'gif' || mediaType === 'sticker') && mediaUrl),
  };
}

interface CommentMediaProps {
  comment: PostComment;
  /** Called when the video is double-tapped. */
  onLike(): void;
}

/** A comment's photo, video or sticker. Clicking it opens the lightbox. */
export function CommentMedia({ comment, onLike }: CommentMediaProps) {
  const { openMedia } = useDrawer();
  const { photo, video, sticker } = mediaOf(comment);
  return (
    <>
      {photo && (
        <PictureButton
          title="Click to open full photo"
          src={photo}
          onOpen={() => openMedia({ url: photo, type: 'image' })}
          className="max-h-52 max-w-3/4 min-h-20 min-w-20 rounded-media"
        />
      )}
      {video && (
        <CommentVideoPreview
          src={video}
          poster={comment.posterUrl}
          onDoubleTap={onLike}
          onOpenLightbox={(url) => openMedia({ url, type: 'video', poster: comment.posterUrl })}
        />
      )}
      {sticker && (
        <PictureButton
          title="Click to open full sticker"
          src={sticker}
          onOpen={() => openMedia({ url: sticker, type: 'image' })}
          className="size-23 rounded-card"
        />
      )}
    </>
  );
}

interface PictureButtonProps {
  title: string;
  src: string;
  onOpen(): void;
  className: string;
}

function PictureButton({ title, src, onOpen, className }: PictureButtonProps) {
  // The URL is resolved here for display only; onOpen hands over the unresolved one, which the
  // lightbox resolves itself.
  return (
    <button type="button" title={title} onClick={onOpen} className="mt-1.5 block">
      <img
        src={resolveMediaUrl(src)}
        alt=""
        referrerPolicy="no-referrer"
        loading="lazy"
        decoding="async"
        className={`${className} bg-card object-cover`}
      />
    </button>
  );
}
