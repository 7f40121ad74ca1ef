/*
 * Runs the comments of one post, as a bottom sheet or as a panel within the page. It first settles
 * which post's thread to show, then loads, sorts and cuts the list to the visible count. Sorting,
 * expanded replies, the reply target, the open menu and the opened media are all state here, and
 * descendants reach much of it through the drawer context. Posting a comment flows back through
 * onPosted, which makes the new comment visible and scrolls to it.
 */
import { useRef, useState } from 'react';
import { Sheet } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { appleProfilePic } from '#/services/demo/pictures.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import type { CreatorProfile, PostComment } from '#/services/records.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import { asOriginal, updatePost } from '#/services/state/posts.ts';
import { openTip } from '#/services/state/tip.ts';
import { CommentFeed } from './CommentFeed.tsx';
import { CommentMediaLightbox } from './CommentMediaLightbox.tsx';
import { CommentMenus } from './CommentMenus.tsx';
import { CommentsHeader } from './CommentsHeader.tsx';
import { Composer } from './Composer.tsx';
import { type SortMode, sortComments } from './commentTree.ts';
import { type CommentSheetName, type Drawer, DrawerProvider, type OpenedMedia } from './drawer.ts';
import { createLocalActions } from './localActions.ts';
import { scrollToComment, useCommentCreators, useComments, useHighlight } from './useComments.ts';
import type { ReplyTarget } from './useComposer.ts';

/**
 * Counts rows of the sorted list, not what has been fetched: fetching more is a separate decision
 * in showMore.
 */
const INITIAL_COUNT = 4;
const COUNT_STEP = 5;
/** How many comments to render past a highlighted one, so that it is not the last in the list. */
const HIGHLIGHT_MARGIN = 8;

/**
 * An updater for updatePost, which computes the new count from the post's current one instead of
 * from a value captured at render.
 */
const incrementComments = ({ commentsCount }: { commentsCount: number }) => ({ commentsCount: commentsCount + 1 });

/** The author of a comment, in the shape that the tip sheet needs. */
function toCreator({ authorId, creatorName, username, creatorAvatar, isVerified }: PostComment): CreatorProfile {
  // A comment carries no location, bio or follower figures, so those are fixed filler and say
  // nothing about the author. The fallback handle turns 'Ana  Lima' into 'ana_lima', because a run
  // of spaces becomes one underscore.
  return {
    id: authorId,
    name: creatorName,
    // A handle derived from the name could belong to another user, so it is only a fallback.
    username: username ?? creatorName.toLowerCase().replace(/\s+/g, '_'),
    avatar: creatorAvatar || appleProfilePic,
    isVerified,
    location: 'Global',
    bio: 'Kelumi Community Member',
    followers: '1.2K',
    totalTipped: 0,
  };
}

interface CommentsDrawerProps {
  post: OpenedPost;
  /** A comment to scroll to and highlight. */
  highlightedCommentId?: string;
  /** Renders a panel within the page instead of a bottom sheet. */
  inline?: boolean;
  /** Called after the sheet's closing animation. */
  onClose?(): void;
}

/** A repost has no comments of its own: it shows its original's, and a reposted comment shows the thread that it came from. */
function threadOf({ post, highlightedCommentId }: CommentsDrawerProps): Pick<CommentsDrawerProps, 'post' | 'highlightedCommentId'> {
  // For a reposted comment, the quoted comment replaces any highlight that was passed in. Without
  // a parentPost, it falls through to the ordinary case.
  if ('isCommentRepost' in post && post.isCommentRepost && post.parentPost)
    return { post: post.parentPost, highlightedCommentId: post.quotedComment?.id };
  // From here on the post may differ from the one in the props, so loading, likes, tips and counts
  // must use the result of this function.
  return { post: asOriginal(post), highlightedCommentId };
}

export default function CommentsDrawer(props: CommentsDrawerProps) {
  const { inline = false, onClose } = props;
  const { post, highlightedCommentId } = threadOf(props);
  const userId = useCurrentUserId();
  const { comments, list, isLoading, hasFailed, hasMore } = useComments(post.id, highlightedCommentId);
  const [sortMode, setSortMode] = useState<SortMode>('most_recent');
  const [visibleCount, setVisibleCount] = useState(INITIAL_COUNT);
  const [expandedReplies, setExpandedReplies] = useState<ReadonlySet<string>>(new Set());
  // Holds the post's ID along with the target, so that a change of post can be noticed during
  // render without an effect to reset it.
  const [replyTarget, setReplyTarget] = useState<ReplyTarget & { postId: string }>();
  // Closing a menu clears only the open name. The comment stays, so the menus remain mounted and
  // have something to show while they close.
  const [sheet, setSheet] = useState<{ open: CommentSheetName | undefined; comment: PostComment }>();
  const [media, setMedia] = useState<OpenedMedia>();
  // Starts the closing of the sheet, but does not report it: the parent's onClose is passed as
  // onClosed and runs once the sheet is gone.
  const [isOpen, setIsOpen] = useState(true);
  const input = useRef<HTMLTextAreaElement>(null);
  const commentCreatorIds = useCommentCreators(list);
  const sorted = sortComments(list, sortMode);
  // Ignore a reply target left over from another post.
  const activeReplyTarget = replyTarget?.postId === post.id ? replyTarget : undefined;

  // Builds a new set each time, because React would ignore a mutated one. Expanding an ID that is
  // already present changes nothing in the content.
  const setExpanded = (id: string, isExpanded: boolean) =>
    setExpandedReplies((current) => new Set(isExpanded ? [...current, id] : [...current].filter((other) => other !== id)));

  const highlightedId = useHighlight(list, highlightedCommentId, (path) => {
    // Opens every comment on the path, since a reply inside a collapsed thread is not rendered and
    // could not be scrolled to.
    setExpandedReplies((current) => new Set([...current, ...path.map(({ id }) => id)]));
    const index = sorted.findIndex(({ id }) => id === path[0]?.id);
    // The path's first entry is the one looked up in the sorted list. With 4 visible, index 10
    // raises the count to 18, while index 3 is already on screen and leaves it at 4. A missing
    // entry gives -1, which changes nothing either.
    setVisibleCount((current) => (index >= current ? index + HIGHLIGHT_MARGIN : current));
  });

  // Rebuilt on each render, so its functions see the current post and state.
  const drawer: Drawer = {
    post,
    canPin: userId !== '' && post.creator?.id === userId,
    commentCreatorIds,
    expandedReplies,
    highlightedId,
    replyTargetId: activeReplyTarget?.id,
    setExpanded,
    startReply({ id, creatorName }) {
      setReplyTarget({ id, creatorName, postId: post.id });
      // Opens the thread at once, so that the existing replies are in view while the user writes.
      setExpanded(id, true);
      input.current?.focus();
    },
    saveLike: comments.saveLike,
    // Only the bottom sheet passes the comment's ID on to the tip; the inline panel leaves it out.
    openTipForComment: (comment) => openTip(toCreator(comment), post, inline ? undefined : comment.id),
    openSheet: (open, comment) => setSheet({ open, comment }),
    openMedia: setMedia,
  };

  const close = () => setIsOpen(false);
  // Counts the list held here, which can be shorter than the post's total while more pages remain.
  // A loading or failed list has no meaningful length, so the number is left out.
  const title = isLoading || hasFailed ? 'Comments' : `${list.length} comments`;
  const showMore = () => {
    setVisibleCount((current) => current + COUNT_STEP);
    // Here visibleCount is still the value from before the update, hence the step is added again.
    // Going from 4 to 9 with 8 comments loaded fetches another page; with 9 loaded, the fetch
    // waits for the next click.
    if (hasMore && visibleCount + COUNT_STEP > list.length)
      comments.loadMore().catch((error) => notifyFailure(error, 'Could not load comments.'));
  };

  const header = (
    <CommentsHeader
      title={title}
      sortMode={sortMode}
      hasCloseButton={!inline}
      onSort={(mode, label) => {
        // Leaves visibleCount alone, so a new order shows as many comments as before, though
        // perhaps different ones.
        setSortMode(mode);
        notify(`Sorted by ${label}`, 'success', { subject: 'sort' });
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
      replyTarget={activeReplyTarget}
      onCancelReply={() => setReplyTarget(undefined)}
      onPosted={(commentId, repliedTo) => {
        // The drawer's list and the count on the post are kept separately, so the post must be
        // told about the new comment.
        updatePost(post.id, incrementComments);
        // In the current sort order, the new comment may be beyond the visible ones.
        const index = sortComments(comments.store.get().list, sortMode).findIndex(({ id }) => id === commentId);
        // The index comes from the store because the list captured by this render predates the new
        // comment. Index 6 raises a count of 4 to 7, and a comment that is not found gives 0, so
        // the count never shrinks.
        setVisibleCount((current) => Math.max(current, index + 1));
        if (repliedTo) {
          setExpanded(repliedTo.id, true);
          // Clears the target only if it is still the one just answered. The user may have picked
          // another comment while the post was being sent, and that choice must survive.
          setReplyTarget((current) => (current?.id === repliedTo.id ? undefined : current));
        }
        // Waits until the new comment has rendered.
        if (commentId) setTimeout(() => scrollToComment(commentId, 'nearest'));
      }}
    />
  );
  return (
    <DrawerProvider value={drawer}>
      {inline ? (
        <section aria-label="Comments" className="flex min-h-80 flex-col">
          <div className="border-t border-hairline px-4 pt-1 pb-3">{header}</div>
          {/* The scroll margin keeps a comment clear of the sticky composer when it is scrolled into view. */}
          <div className="flex-1 px-4 [&_article]:scroll-mb-32">{feed}</div>
          <div className="sticky bottom-0 border-t border-hairline bg-ground px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+0.75rem)]">
            {composer}
          </div>
        </section>
      ) : (
        <Sheet
          open={isOpen}
          size="medium"
          onClose={close}
          onClosed={onClose}
          title={title}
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
          actions={createLocalActions(post, comments.edit)}
          onOpen={(open) => setSheet({ ...sheet, open })}
          onClose={() => setSheet({ ...sheet, open: undefined })}
        />
      )}
      <CommentMediaLightbox media={media} onClose={() => setMedia(undefined)} />
    </DrawerProvider>
  );
}
