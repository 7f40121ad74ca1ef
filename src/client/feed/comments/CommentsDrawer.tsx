import { useRef, useState } from 'react';
import { Sheet } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/creators.ts';
import { appleProfilePic } from '#/services/demo/pictures.ts';
import { failureText } from '#/services/lib/index.ts';
import type { CreatorProfile, PostComment } from '#/services/records.ts';
import { patchPost } from '#/services/state/homeFeed.ts';
import { patchReel } from '#/services/state/reels.ts';
import { CommentFeed } from './CommentFeed.tsx';
import { CommentMediaLightbox } from './CommentMediaLightbox.tsx';
import { CommentMenus } from './CommentMenus.tsx';
import { CommentsHeader } from './CommentsHeader.tsx';
import { Composer } from './Composer.tsx';
import { type SortMode, sortComments } from './commentTree.ts';
import { type CommentSheetName, type CommentsDrawerProps, type Drawer, DrawerProvider, type OpenedMedia } from './drawer.ts';
import { createLocalActions } from './localActions.ts';
import { scrollToComment, useCommentCreators, useComments, useHighlight } from './useComments.ts';
import type { ReplyTarget } from './useComposer.ts';

const FIRST_SHOWN = 4;
const SHOWN_MORE = 5;
/** How many are shown behind a comment that somebody was led to. */
const SHOWN_BEHIND = 8;

const oneMore = ({ commentsCount }: { commentsCount: number }) => ({ commentsCount: commentsCount + 1 });

/** The author of a comment as the tip flow takes them. */
function toCreator({ authorId, creatorName, username, creatorAvatar, isVerified }: PostComment): CreatorProfile {
  return {
    id: authorId,
    name: creatorName,
    // A made-up handle could be somebody else's, so it only stands in where the server told none.
    username: `@${username ?? creatorName.toLowerCase().replace(/\s+/g, '_')}`,
    avatar: creatorAvatar || appleProfilePic,
    isVerified,
    location: 'Global',
    bio: 'Kelumi Community Member',
    followers: '1.2K',
    totalTipped: 0,
  };
}

/** The comments of one post: a sheet over the app, or with `inline` a part of the page around it. */
export default function CommentsDrawer(props: CommentsDrawerProps) {
  const { post, viewerUserId = '', highlightedCommentId, inline = false, onClose, onAddToast, onTipClick } = props;
  const { comments, list, isLoading, hasFailed, hasMore } = useComments(post.id, highlightedCommentId);
  const [sortMode, setSortMode] = useState<SortMode>('most_recent');
  const [visibleCount, setVisibleCount] = useState(FIRST_SHOWN);
  const [expandedReplies, setExpandedReplies] = useState<ReadonlySet<string>>(new Set());
  const [replyTarget, setReplyTarget] = useState<ReplyTarget & { postId: string }>();
  const [sheet, setSheet] = useState<{ open: CommentSheetName | undefined; comment: PostComment }>();
  const [media, setMedia] = useState<OpenedMedia>();
  const [isOpen, setIsOpen] = useState(true);
  const input = useRef<HTMLInputElement>(null);
  const commentCreatorIds = useCommentCreators(list);
  const sorted = sortComments(list, sortMode);
  // Another post has other comments to answer.
  const replied = replyTarget?.postId === post.id ? replyTarget : undefined;

  const fold = (id: string, isFolded: boolean) =>
    setExpandedReplies((now) => new Set(isFolded ? [...now].filter((other) => other !== id) : [...now, id]));

  const highlightedId = useHighlight(list, highlightedCommentId, (path) => {
    setExpandedReplies((now) => new Set([...now, ...path.slice(0, -1).map(({ id }) => id)]));
    const place = sorted.findIndex(({ id }) => id === path[0]?.id);
    setVisibleCount((now) => (place >= now ? place + SHOWN_BEHIND : now));
  });

  const drawer: Drawer = {
    post,
    viewerUserId,
    canPin: post.creator?.id === DEMO_ACCOUNT.id,
    canRepost: Boolean(props.onRepostComment || props.onQuoteComment),
    commentCreatorIds,
    expandedReplies,
    highlightedId,
    repliedId: replied?.id,
    onAddToast,
    fold,
    startReply({ id, creatorName }) {
      setReplyTarget({ id, creatorName, postId: post.id });
      fold(id, false);
      input.current?.focus();
    },
    saveLike: comments.saveLike,
    openTipForComment: (comment) => onTipClick(toCreator(comment), post, comment.id),
    openSheet: (open, comment) => setSheet({ open, comment }),
    openMedia: setMedia,
  };

  const close = () => setIsOpen(false);
  const showMore = () => {
    setVisibleCount((now) => now + SHOWN_MORE);
    if (hasMore && visibleCount + SHOWN_MORE > list.length)
      comments.loadOn().catch((error) => onAddToast(failureText(error, 'Could not load comments.'), 'gold'));
  };

  const header = (
    <CommentsHeader
      count={list.length}
      sortMode={sortMode}
      hasCross={!inline}
      onSort={(mode, label) => {
        setSortMode(mode);
        onAddToast(`Sorted by ${label}`, 'success');
      }}
    />
  );
  const feed = (
    <CommentFeed
      comments={sorted.slice(0, visibleCount)}
      remaining={Math.max(0, sorted.length - visibleCount)}
      hasMore={hasMore}
      isLoading={isLoading}
      hasFailed={hasFailed}
      onMore={showMore}
      onRetry={() => comments.load(post.id)}
    />
  );
  const composer = (
    <Composer
      input={input}
      post={post}
      comments={comments}
      replyTarget={replied}
      onCancelReply={() => setReplyTarget(undefined)}
      onPosted={(commentId, answered) => {
        patchPost(post.id, oneMore);
        patchReel(post.id, oneMore);
        // It may not be among the first ones in the chosen order.
        const place = sortComments(comments.store.get().list, sortMode).findIndex(({ id }) => id === commentId);
        setVisibleCount((now) => Math.max(now, place + 1));
        if (answered) {
          fold(answered.id, false);
          setReplyTarget((now) => (now?.id === answered.id ? undefined : now));
        }
        // It is drawn after this.
        if (commentId) setTimeout(() => scrollToComment(commentId, 'nearest'));
      }}
      onAddToast={onAddToast}
    />
  );
  return (
    <DrawerProvider value={drawer}>
      {inline ? (
        <section aria-label="Comments" className="flex min-h-80 flex-col">
          <div className="px-4 pt-2 pb-3">{header}</div>
          {/* A comment that is scrolled to stays clear of the composer. */}
          <div className="flex-1 px-4 [&_article]:scroll-mb-32">{feed}</div>
          <div className="sticky bottom-0 border-t border-hairline bg-ground px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+12px)]">
            {composer}
          </div>
        </section>
      ) : (
        <Sheet
          open={isOpen}
          low
          onClose={close}
          onClosed={onClose}
          title={`${list.length} comments`}
          titleHidden
          closeLabel="Close comments"
          header={header}
          footer={
            <>
              {composer}
              <button
                type="button"
                tabIndex={-1}
                title="Click top video to dismiss comments"
                aria-label="Click top video to dismiss comments"
                onClick={close}
                className="absolute inset-x-0 bottom-full h-dvh cursor-default"
              />
            </>
          }
        >
          {feed}
        </Sheet>
      )}
      {sheet && (
        <CommentMenus
          open={sheet.open}
          comment={sheet.comment}
          actions={createLocalActions({ ...props, edit: comments.edit })}
          onOpen={(open) => setSheet({ ...sheet, open })}
          onClose={() => setSheet({ ...sheet, open: undefined })}
          onAddToast={onAddToast}
        />
      )}
      <CommentMediaLightbox media={media} onClose={() => setMedia(undefined)} />
    </DrawerProvider>
  );
}
