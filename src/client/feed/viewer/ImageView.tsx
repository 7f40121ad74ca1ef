import { ChevronLeft, ChevronRight, Download, X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Avatar, Button, Field, IconButton, ZoomPicture } from '#/client/kit/index.ts';
import { postComment } from '#/services/commentsService.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { useCurrentUserCard } from '#/services/state/currentUserCard.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { originalId, updatePost } from '#/services/state/posts.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { FailedMedia } from '../card/FailedMedia.tsx';
import { MEDIA_FILTERS } from '../card/mediaRules.ts';
import { usePaneDrag } from '../card/usePaneDrag.ts';
import type { ViewProps } from './types.ts';
import { useFreshCommentsCount } from './useFreshCommentsCount.ts';
import { ViewerActions } from './ViewerActions.tsx';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

/** The uncropped picture with the post's actions and a reply field. */
export function ImageView({ viewer, state, update }: ViewProps) {
  const { post, mediaIndex, onMediaIndex, onClose } = viewer;
  useFreshCommentsCount(originalId(post));
  const src = resolveMediaUrl(post.mediaUrls[mediaIndex]);
  const [failedSrc, setFailedSrc] = useState('');
  const items = post.mediaUrls.length;
  const stepBy = (step: number) => onMediaIndex((mediaIndex + step + items) % items);
  const drag = usePaneDrag({ elasticity: 0.3, onStep: stepBy });
  return (
    <div className="flex min-h-full flex-col">
      <header className="sticky top-0 z-10 flex items-center bg-ground/90 px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)] pb-2 backdrop-blur-xl">
        <ViewerAuthor viewer={viewer} followedText="Following creator!" className="flex-1 gap-1.5!" />
        <IconButton label="Save Image" icon={Download} iconSize={20} onClick={viewerHandlers(viewer).saveMedia} />
        <IconButton label="Close" icon={X} onClick={onClose} className="-mr-2" />
      </header>
      <div className="relative my-auto max-h-[75dvh] min-h-[60dvh] flex-1 overflow-hidden bg-black sideways:max-h-none sideways:min-h-[calc(100dvh-3.75rem)]">
        <div key={mediaIndex} {...(items > 1 ? drag : undefined)} className="absolute inset-0">
          {!src || src === failedSrc ? (
            <FailedMedia kind="picture" />
          ) : (
            <ZoomPicture
              src={src}
              alt={`Content from ${post.creator.name}`}
              onError={() => setFailedSrc(src)}
              style={{ filter: MEDIA_FILTERS[post.filter ?? ''] }}
            />
          )}
        </div>
        {items > 1 && (
          <>
            <IconButton
              label="Previous"
              icon={ChevronLeft}
              variant="glass"
              onClick={() => stepBy(-1)}
              className="absolute top-1/2 left-2 -mt-5.5"
            />
            <IconButton
              label="Next"
              icon={ChevronRight}
              variant="glass"
              onClick={() => stepBy(1)}
              className="absolute top-1/2 right-2 -mt-5.5"
            />
            <p className="glass absolute bottom-3 left-3 rounded-full px-2.5 py-1 text-xs font-bold text-white tabular-nums">
              {mediaIndex + 1}/{items}
            </p>
          </>
        )}
      </div>
      {(post.caption || post.location) && (
        <div className="px-4 pt-3">
          {post.caption && (
            <p dir="auto" className="whitespace-pre-line text-soft">
              {post.caption}
            </p>
          )}
          {post.location && (
            <p className="mt-1 text-sm text-muted">
              📍 <bdi>{post.location}</bdi>
            </p>
          )}
        </div>
      )}
      <footer className="sticky bottom-0 sideways:static mt-3 border-t border-hairline bg-ground/90 px-4 pt-2.5 pb-[calc(env(safe-area-inset-bottom)+0.75rem)] backdrop-blur-xl">
        <ViewerActions viewer={viewer} />
        <ReplyForm viewer={viewer} state={state} update={update} />
      </footer>
    </div>
  );
}

function ReplyForm({ viewer, state, update }: ViewProps) {
  const { post } = viewer;
  const user = useCurrentUserCard();
  const [isSending, setIsSending] = useState(false);
  const text = state.replyText.trim();

  const submitViewerComment = async (event: FormEvent) => {
    event.preventDefault();
    if (!text || isSending || !requireAccount('Sign in to comment.')) return;
    setIsSending(true);
    try {
      const { commentsCount } = await postComment(originalId(post), { text });
      updatePost(originalId(post), { commentsCount });
      // Keeps the text if the user edited it during the request.
      update(({ replyText }) => (replyText.trim() === text ? { replyText: '' } : {}));
      notify('Comment posted', 'success');
    } catch (error) {
      notifyFailure(error, 'Your comment could not be saved. Please try again.');
    }
    setIsSending(false);
  };
  return (
    <form onSubmit={submitViewerComment} className="mt-1 flex items-center gap-2.5">
      <Avatar src={user?.avatar} name="Your avatar" size={36} />
      <Field
        label="Your reply"
        labelHidden
        variant="pill"
        placeholder="Post your reply..."
        maxLength={2000}
        value={state.replyText}
        onChange={(replyText) => update({ replyText })}
        className="min-w-0 flex-1"
      />
      <Button type="submit" variant="accent" disabled={!text} loading={isSending}>
        Post
      </Button>
    </form>
  );
}
