/*
 * Draws one comment with its badges, text, quote, media and actions, then draws its replies with
 * the same component one level deeper. What the comments share, such as the expanded threads, the
 * reply target and the highlight, is read from the drawer, and taps and menu choices go back to
 * it. The like is the exception: each comment has its own switch, which saves through the drawer.
 */
import { Copy, Ellipsis, Flag, Heart, Pencil, Repeat2, Trash2, Volume2 } from 'lucide-react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Avatar, cx, IconButton, Menu, usePress, VerifiedBadge } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { copyAndNotify, formatCount, formatHandle, notify, notifyFailure } from '#/services/lib/index.ts';
import type { PostComment } from '#/services/records.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { CommentMedia } from './CommentMedia.tsx';
import { isByPostCreator, withLike } from './commentTree.ts';
import { type Drawer, isSaved, useDrawer } from './drawer.ts';
import { isEditable } from './localActions.ts';
import { commentElementId } from './useComments.ts';
import { VoiceNote } from './VoiceNote.tsx';

const LONG_PRESS_MS = 600;
/** Deeper replies are not indented further, or their text would not fit on a phone. */
const MAX_INDENT = 2;

/** The count is the server's, adjusted by a like that is still in flight. */
function useCommentLike(comment: PostComment, { saveLike }: Drawer) {
  const { id, creatorName, isLikedByMe, likesCount } = comment;
  const { liked, set } = useLikeSwitch({
    liked: isLikedByMe,
    count: likesCount,
    // Returns undefined, so the switch receives no count from here. The number on screen comes
    // from `withLike` below.
    async send(wanted) {
      await saveLike(id, wanted);
      return undefined;
    },
    onSaved: (isNowLiked) =>
      notify(isNowLiked ? `Liked @${creatorName || 'creator'}'s comment` : 'Removed comment Like', 'success', { subject: 'like' }),
    onFailed: (error) => notifyFailure(error, 'Your comment Like could not be saved.'),
  });
  const toggleCommentLike = () => {
    // Both checks return before `set`, so the heart does not change for a guest or for a comment
    // that is not saved. The account check runs first, so a guest does not get the notice about
    // demo comments.
    if (!requireAccount('Sign in to like comments.')) return;
    if (!isSaved(comment)) return notify('This demo comment is not saved on the server yet.', 'gold');
    set(!liked);
  };
  // The count is derived from the switch's `liked` and not from `comment.isLikedByMe`, so the
  // heart and the number change together.
  return { liked, count: withLike(comment, liked).likesCount, toggleCommentLike };
}

interface CommentItemProps {
  comment: PostComment;
  /** 0 for a top-level comment, plus one for each level of nesting. */
  depth?: number;
}

/**
 * Calls itself for each reply, so threads can nest to any depth, but replies are mounted only
 * while their parent is expanded. The lists under comments at depth 0 and 1 are indented; from
 * depth 2 on they keep the indentation already reached.
 */
export function CommentItem({ comment, depth = 0 }: CommentItemProps) {
  const drawer = useDrawer();
  // The button below the comment counts this array alone. With 1 entry it reads "View 1 reply",
  // with 3 "View 3 replies"; replies nested under an entry are counted by that entry's own button.
  const { id, replies, isVoiceReply } = comment;
  // One switch serves both the heart button and the `onLike` of the media. The heart toggles,
  // while the media acts only on a comment that is not liked yet, so it cannot take a like back.
  const like = useCommentLike(comment, drawer);
  // The whole row can be pressed: a tap starts a reply, and holding it for 600 ms opens the pin
  // sheet for a viewer who may pin. Others get no long press handler, and their text stays
  // selectable because `select-none` depends on `canPin` too.
  const press = usePress({
    onTap: () => drawer.startReply(comment),
    onLongPress: drawer.canPin ? () => drawer.openSheet('pin', comment) : undefined,
    longPressMs: LONG_PRESS_MS,
  });
  // Looked up by id in the drawer and not kept in local state, which would be lost whenever
  // collapsing a parent unmounts this item.
  const isExpanded = drawer.expandedReplies.has(id);
  // Any nested comment counts as a reply and is drawn more compactly: a 24 pixel avatar instead of
  // 32, smaller text and no handle.
  const isReply = depth > 0;
  return (
    <li>
      <article
        {...press}
        id={commentElementId(id)}
        className={cx(
          'relative -mx-2 flex cursor-pointer gap-2.5 rounded-card px-2 py-1.5 transition-colors duration-200',
          drawer.canPin && 'select-none',
          drawer.replyTargetId === id ? 'bg-amber/14' : isVoiceReply && 'bg-amber/6',
        )}
      >
        {drawer.highlightedId === id && <span aria-hidden className="absolute inset-0 animate-pulse rounded-card bg-amber/20" />}
        <AuthorAvatar comment={comment} size={isReply ? 24 : 32} />
        <div className="relative min-w-0 flex-1">
          <Badges comment={comment} />
          <NameLine comment={comment} drawer={drawer} isReply={isReply} />
          {comment.commentText && (
            <p dir="auto" className={cx('whitespace-pre-wrap text-white', isReply ? 'text-sm' : 'leading-5', isVoiceReply && 'italic')}>
              {comment.commentText}
            </p>
          )}
          {comment.quotedComment && (
            <blockquote className="mt-1.5 border-l-2 border-amber pl-3 text-sm">
              <span className="flex items-center gap-1.5 font-bold text-amber">
                <Repeat2 aria-hidden size={14} />
                <bdi>@{comment.quotedComment.creatorName}</bdi>
              </span>
              <span dir="auto" className="line-clamp-2 text-muted">
                &quot;{comment.quotedComment.commentText}&quot;
              </span>
            </blockquote>
          )}
          <CommentMedia comment={comment} onLike={() => !like.liked && like.toggleCommentLike()} />
          {comment.audioUrl && <VoiceNote src={comment.audioUrl} length={comment.audioDuration} />}
          <CommentActions comment={comment} drawer={drawer} />
        </div>
        <button
          type="button"
          title="Like comment"
          aria-label={`Like comment, ${like.count}`}
          aria-pressed={like.liked}
          onClick={like.toggleCommentLike}
          className="relative -mr-3 -ml-1.5 flex h-11 w-11 shrink-0 flex-col items-center justify-center gap-0.5 transition-transform duration-150 active:scale-85"
        >
          <Heart aria-hidden size={18} className={cx('transition-colors', like.liked ? 'fill-red text-red' : 'text-muted')} />
          <span className="text-xs text-muted tabular-nums">{formatCount(like.count)}</span>
        </button>
      </article>
      {replies.length > 0 && (
        <div className={depth < MAX_INDENT ? 'pl-10.5' : undefined}>
          {isExpanded && (
            <ul>
              {replies.map((reply) => (
                <CommentItem key={reply.id} comment={reply} depth={depth + 1} />
              ))}
            </ul>
          )}
          <button
            type="button"
            aria-expanded={isExpanded}
            onClick={() => drawer.setExpanded(id, !isExpanded)}
            className="touch-target flex h-6 items-center gap-2.5 text-xs font-bold text-amber"
          >
            <span aria-hidden className="h-px w-6 bg-white/20" />
            {isExpanded ? 'Hide replies' : `View ${replies.length} ${replies.length === 1 ? 'reply' : 'replies'}`}
          </button>
        </div>
      )}
    </li>
  );
}

/**
 * The still picture goes to `Avatar` and also to `AnimatedAvatar`, which is added only when there
 * is a video. The speaker mark sits beside `Avatar` and is positioned against the outer span, so
 * that it can overhang the picture's edge.
 */
function AuthorAvatar({ comment, size }: { comment: PostComment; size: number }) {
  const { creatorName, creatorAvatar, videoAvatarUrl, isVoiceReply } = comment;
  return (
    <span className="relative h-fit shrink-0">
      <Avatar src={creatorAvatar} person={creatorName} size={size}>
        {videoAvatarUrl && (
          <AnimatedAvatar videoUrl={videoAvatarUrl} imageUrl={creatorAvatar} name={creatorName} className="size-full object-cover" />
        )}
      </Avatar>
      {isVoiceReply && (
        <span className="accent absolute -right-1 -bottom-1 grid size-4.5 place-items-center rounded-full ring-2 ring-panel">
          <Volume2 aria-hidden size={11} />
        </span>
      )}
    </span>
  );
}

function Badges({ comment: { isVoiceReply, isPinned } }: { comment: PostComment }) {
  // A badge that does not apply leaves false or undefined in the array. Both are filtered out, so
  // a pinned comment without a voice reply keeps one label, and a comment with neither flag has an
  // empty list and renders no row. The labels differ from each other, so they can serve as keys.
  const badges = [isVoiceReply && 'CREATOR VOICE REPLY', isPinned && 'PINNED TO TOP'].filter(
    (badge) => badge !== false && badge !== undefined,
  );
  if (badges.length === 0) return null;
  return (
    <div data-own-press className="mb-1 flex flex-wrap gap-1.5">
      {badges.map((badge) => (
        <span key={badge} className="rounded-full bg-amber/14 px-2 text-2xs font-bold text-amber">
          {badge}
        </span>
      ))}
    </div>
  );
}

const CHIP_CLASS = 'shrink-0 rounded-full bg-orange/20 px-2 text-2xs leading-4.5 font-bold text-amber';

function NameLine({ comment, drawer, isReply }: { comment: PostComment; drawer: Drawer; isReply: boolean }) {
  const { authorId, creatorName, username, isVerified, timestamp, isEdited } = comment;
  // The two chips are independent: an author who created the post and is also in
  // `commentCreatorIds` gets both. A top-level author with neither chip gets the handle, a dot and
  // the timestamp; a reply shows the timestamp without a handle.
  const isCreator = isByPostCreator(comment, drawer.post.creator);
  const isCommentCreator = drawer.commentCreatorIds.has(authorId);
  // The handle is dropped when there is a chip, so that the row fits on one line on a phone.
  const handle = !isReply && !isCreator && !isCommentCreator && formatHandle(username);
  return (
    <div className="flex flex-wrap items-center gap-x-1.5 text-sm">
      <span dir="auto" className="max-w-full truncate font-bold text-white">
        {creatorName}
      </span>
      {isVerified && <VerifiedBadge size={11} />}
      {isCreator && (
        <span className={CHIP_CLASS}>
          <span className="sr-only"> · </span>Creator
        </span>
      )}
      {isCommentCreator && <span className={CHIP_CLASS}>Comment Creator</span>}
      <span className="text-muted">
        {handle && `${handle} · `}
        {timestamp}
        {isEdited && ' (edited)'}
      </span>
    </div>
  );
}

const ACTION_CLASS = 'touch-target flex h-6 items-center gap-1.5 text-xs font-bold text-muted transition-colors hover:text-white';

/**
 * Reply and Tip go straight to the drawer, while Repost opens its sheet only after the account
 * check passes. The menu has three forms: an editable comment offers Edit and Delete, the viewer's
 * own comment that is not editable offers only Copy text, and another person's offers Report as
 * well. `isEditable` is asked first, so ownership affects the menu only when it is false.
 */
function CommentActions({ comment, drawer }: { comment: PostComment; drawer: Drawer }) {
  const { id, authorId, creatorName, isRepostedByMe, repostsCount } = comment;
  const viewerUserId = useCurrentUserId();
  // An empty `authorId` is ruled out explicitly, so a comment without an author id is not taken
  // for the viewer's own, whatever the viewer's id is.
  const isOwn = authorId !== '' && authorId === viewerUserId;
  // Tipping needs an author id that is in `commentCreatorIds` and is not the viewer's. With "a1"
  // in the set, viewer "b2" sees the button on that author's comments and viewer "a1" does not.
  const canTip = authorId !== '' && !isOwn && drawer.commentCreatorIds.has(authorId);
  const copy = () => copyAndNotify(comment.commentText, 'Comment text copied');
  return (
    <div className="-mb-0.5 flex items-center gap-5">
      <button type="button" onClick={() => drawer.startReply(comment)} className={ACTION_CLASS}>
        Reply
      </button>
      <button
        type="button"
        title="Repost or quote comment"
        aria-label={repostsCount > 0 ? `Repost or quote comment, ${repostsCount}` : 'Repost or quote comment'}
        onClick={() => requireAccount('Sign in to repost.') && drawer.openSheet('repost', comment)}
        className={cx(ACTION_CLASS, isRepostedByMe && 'text-amber')}
      >
        <Repeat2 aria-hidden size={17} />
        {repostsCount > 0 && repostsCount}
      </button>
      {canTip && (
        <button type="button" title={`Tip @${creatorName}`} onClick={() => drawer.openTipForComment(comment)} className={ACTION_CLASS}>
          <MetallicNairaCoin id={`comment-${id}`} size={16} />
          Tip
        </button>
      )}
      <Menu
        align="start"
        trigger={<IconButton label="More comment options" icon={Ellipsis} iconSize={17} variant="faint" className="-my-2.5 -ml-3" />}
        items={
          isEditable(comment)
            ? [
                { label: 'Edit', icon: Pencil, onSelect: () => drawer.openSheet('edit', comment) },
                { label: 'Delete', icon: Trash2, danger: true, onSelect: () => drawer.openSheet('delete', comment) },
              ]
            : [
                ...(isOwn
                  ? []
                  : [{ label: 'Report comment', icon: Flag, danger: true, onSelect: () => drawer.openSheet('report', comment) }]),
                { label: 'Copy text', icon: Copy, onSelect: copy },
              ]
        }
      />
    </div>
  );
}
