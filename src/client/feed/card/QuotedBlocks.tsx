import { Avatar, cx, MediaThumb, Tag, VerifiedBadge } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import type { FeedPost, PostComment } from '#/services/records.ts';
import { selectPost } from '#/services/state/homeFeed.ts';
import { openHomeForPost, openProfile } from '#/services/state/navigation.ts';
import { openCommentContext } from '#/services/state/overlays.ts';
import { openTip, useCanTip } from '#/services/state/tip.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import type { FeedCardProps } from '../types.ts';
import { cardHandle } from './labels.ts';
import { showsVideo } from './mediaRules.ts';
import { PostThumb } from './PostThumb.tsx';

/** A quote either fills the media box or is a separate card below it. */
const BLOCK = 'flex w-full flex-col gap-2.5 text-start';
const placement = (fills: boolean) => (fills ? 'absolute inset-0 bg-panel p-4' : 'surface relative p-3.5');

interface QuotedBlocksProps {
  card: FeedCardProps;
  /** Render inside the media box, for a post that has no media of its own. */
  fills?: boolean;
}

export default function QuotedBlocks({ card, fills = false }: QuotedBlocksProps) {
  const { isQuote, isCommentRepost, quotedComment: comment, originalPost: original, mediaUrls } = card.post;
  if (!fills && isCommentRepost) return comment && <CommentRepostStrip card={card} comment={comment} />;
  // Without media of its own, a quote is already shown in the media box.
  if (!fills && !(isQuote && mediaUrls.length > 0)) return null;
  if (comment) return <QuotedCommentCard card={card} comment={comment} fills={fills} />;
  return original && <QuotedPostCard original={original} fills={fills} />;
}

interface QuotedPostCardProps {
  original: FeedPost;
  fills: boolean;
}

function QuotedPostCard({ original, fills }: QuotedPostCardProps) {
  const { creator, mediaUrls, caption } = original;
  const canTip = useCanTip(creator.id);
  const url = mediaUrls[0];
  const isClip = showsVideo(original, url);
  return (
    <article className={cx(BLOCK, placement(fills))}>
      <div className="flex items-center gap-2">
        <button
          type="button"
          onClick={() => openProfile(creator)}
          className="touch-target z-10 flex min-w-0 flex-1 items-center gap-2 text-left"
        >
          <Avatar src={creator.avatar} person={creator.name} size={32} />
          <span className="min-w-0">
            <span className="flex items-center gap-1">
              <span dir="auto" className="truncate text-sm font-bold text-white">
                {creator.name}
              </span>
              {creator.isVerified && <VerifiedBadge size={10} />}
            </span>
            {original.location && (
              <span dir="auto" className="block truncate text-left text-xs text-muted">
                {original.location}
              </span>
            )}
          </span>
        </button>
        {canTip && (
          <button
            type="button"
            title={`Tip original creator ${cardHandle(creator)}!`}
            onClick={() => openTip(creator, original)}
            className="touch-target z-10 flex max-w-1/2 shrink-0 gap-1 rounded-full bg-amber/14 px-3 py-1.5 text-xs font-bold text-amber"
          >
            <span className="truncate">Tip {creator.name}</span> ₦
          </button>
        )}
      </div>
      {/* Stretched over the whole block, so a click outside the other two buttons opens the post. */}
      <button
        type="button"
        aria-label={caption ? undefined : `Open the post by ${creator.name}`}
        onClick={() => {
          openHomeForPost(true);
          selectPost(original);
        }}
        className="text-start text-sm text-soft after:absolute after:inset-0 after:content-['']"
      >
        <span dir="auto" className="line-clamp-3">
          {caption}
        </span>
      </button>
      {url && (
        <div className={cx('relative overflow-hidden rounded-card', fills ? 'min-h-25 flex-1' : 'h-36')}>
          <PostThumb post={original} alt="Original media" className="size-full" />
          <span
            className={cx('glass absolute top-2 rounded-full px-2.5 py-1 text-2xs font-bold text-white', isClip ? 'right-8' : 'right-2')}
          >
            {fills ? 'Original Creator Work' : 'Quoted Original Post'}
          </span>
        </div>
      )}
    </article>
  );
}

const openComment = ({ post }: FeedCardProps, comment: PostComment): void =>
  openCommentContext(post.parentPost ?? post.originalPost, comment.id);

interface QuotedCommentCardProps {
  card: FeedCardProps;
  comment: PostComment;
  fills: boolean;
}

function QuotedCommentCard({ card, comment, fills }: QuotedCommentCardProps) {
  const { creatorName, username, creatorAvatar, isVerified, commentText, mediaUrl, mediaType, posterUrl } = comment;
  const chip = <Tag>Quoted Comment</Tag>;
  return (
    <button
      type="button"
      onClick={() => openComment(card, comment)}
      className={cx(BLOCK, placement(fills), fills && 'glow justify-center')}
    >
      {/* In the media box the chip does not fit beside the name. */}
      {fills && chip}
      <span className="flex w-full items-center gap-2">
        <Avatar src={creatorAvatar} person={creatorName} size={32} />
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-1">
            <span className="truncate text-sm font-bold text-white">{formatHandle(username ?? creatorName)}</span>
            {isVerified && <VerifiedBadge size={10} />}
          </span>
          {fills && <span className="block text-xs text-muted">Comment on post</span>}
        </span>
        {!fills && chip}
      </span>
      <span dir="auto" className={cx('border-s-2 border-amber ps-3 text-white italic', fills ? 'text-lg' : 'text-base')}>
        <span className={fills ? 'line-clamp-4' : 'line-clamp-3'}>&quot;{commentText}&quot;</span>
      </span>
      {mediaUrl && (
        <MediaThumb
          src={resolveMediaUrl(mediaUrl)}
          poster={posterUrl && resolveMediaUrl(posterUrl)}
          kind={mediaType === 'video' ? 'video' : 'image'}
          alt="Comment media"
          className={cx('w-full rounded-card', fills ? 'h-24 shrink' : 'h-24')}
        />
      )}
    </button>
  );
}

/** Links a reposted comment to its thread. */
function CommentRepostStrip({ card, comment }: { card: FeedCardProps; comment: PostComment }) {
  return (
    <button
      type="button"
      onClick={() => openComment(card, comment)}
      className="flex min-h-11 w-full items-center gap-2 rounded-card bg-card px-3 text-left text-sm text-muted"
    >
      <Avatar src={comment.creatorAvatar} person={comment.creatorName} size={24} />
      <span className="min-w-0 truncate">
        Original comment from <b className="text-white">{formatHandle(comment.username ?? comment.creatorName)}</b>
      </span>
    </button>
  );
}
