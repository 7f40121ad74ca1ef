import { ChevronLeft, ChevronRight, Download, X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Avatar, Button, Field, IconButton } from '#/client/kit/index.ts';
import { postJellyPic } from '#/services/demo/pictures.ts';
import { engage } from '#/services/engage.ts';
import { failureText } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { MEDIA_FILTERS } from '../card/mediaRules.ts';
import { usePaneDrag } from '../card/usePaneDrag.ts';
import type { ViewerPartProps } from './FeedPostViewer.tsx';
import { useCommentsCount } from './useCommentsCount.ts';
import { ViewerActions } from './ViewerActions.tsx';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

/** A picture as a whole, with the ways to answer it. */
export function ImageView({ viewer, memory, remember }: ViewerPartProps) {
  const { post, mediaIndex, onMediaIndex, onClose } = viewer;
  const [commentsCount, setCommentsCount] = useCommentsCount(post);
  const items = post.mediaUrls.length;
  const turn = (step: number) => onMediaIndex((mediaIndex + step + items) % items);
  const drag = usePaneDrag({ elasticity: 0.3, onStep: turn });
  return (
    <div className="flex min-h-full flex-col">
      <header className="sticky top-0 z-10 flex items-center bg-ground/90 px-3 pt-[calc(env(safe-area-inset-top)+8px)] pb-2 backdrop-blur-xl">
        <ViewerAuthor viewer={viewer} followed="Following creator!" className="flex-1 gap-1.5!" />
        <IconButton label="Save Image" icon={Download} iconSize={20} onClick={viewerHandlers(viewer).saveMedia} />
        <IconButton label="Close" icon={X} onClick={onClose} className="-mr-2" />
      </header>
      <div className="relative my-auto overflow-hidden bg-black">
        <div key={mediaIndex} {...(items > 1 ? drag : undefined)}>
          <img
            src={resolveMediaUrl(post.mediaUrls[mediaIndex]) || postJellyPic}
            alt={`Content from ${post.creator.name}`}
            referrerPolicy="no-referrer"
            draggable={false}
            onError={({ currentTarget }) => {
              if (!currentTarget.src.endsWith(postJellyPic)) currentTarget.src = postJellyPic;
            }}
            style={{ filter: MEDIA_FILTERS[post.filter ?? ''] }}
            className="mx-auto max-h-[75dvh] min-h-40 w-full object-contain"
          />
        </div>
        {items > 1 && (
          <>
            <IconButton
              label="Previous"
              icon={ChevronLeft}
              variant="glass"
              onClick={() => turn(-1)}
              className="absolute top-1/2 left-2 -mt-5.5"
            />
            <IconButton
              label="Next"
              icon={ChevronRight}
              variant="glass"
              onClick={() => turn(1)}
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
          {post.caption && <p className="whitespace-pre-line text-soft">{post.caption}</p>}
          {post.location && <p className="mt-1 text-sm text-muted">📍 {post.location}</p>}
        </div>
      )}
      <footer className="sticky bottom-0 mt-3 border-t border-hairline bg-ground/90 px-4 pt-1 pb-[calc(env(safe-area-inset-bottom)+12px)] backdrop-blur-xl">
        <ViewerActions viewer={viewer} commentsCount={commentsCount} />
        <ReplyForm viewer={viewer} memory={memory} remember={remember} onCounted={setCommentsCount} />
      </footer>
    </div>
  );
}

function ReplyForm({ viewer, memory, remember, onCounted }: ViewerPartProps & { onCounted(count: number): void }) {
  const { post, onAddToast } = viewer;
  const [isSending, setIsSending] = useState(false);
  const text = memory.replyText.trim();

  const submitViewerComment = async (event: FormEvent) => {
    event.preventDefault();
    if (!text || isSending) return;
    setIsSending(true);
    try {
      const { commentsCount } = await engage(post.id, 'comment', { text });
      onCounted(commentsCount);
      // What was written in the meantime stays.
      remember(({ replyText }) => (replyText.trim() === text ? { replyText: '' } : {}));
      onAddToast('Comment posted', 'success');
    } catch (error) {
      onAddToast(failureText(error, 'Your comment could not be saved. Please try again.'), 'error');
    }
    setIsSending(false);
  };
  return (
    <form onSubmit={submitViewerComment} className="mt-1 flex items-center gap-2.5">
      <Avatar name="Your avatar" size={36} />
      <Field
        label="Your reply"
        labelHidden
        round
        placeholder="Post your reply..."
        maxLength={2000}
        value={memory.replyText}
        onChange={(replyText) => remember({ replyText })}
        className="min-w-0 flex-1"
      />
      <Button type="submit" variant="accent" disabled={!text} busy={isSending}>
        Post
      </Button>
    </form>
  );
}
