/*
 * Shows a suggested reel with its creator, caption and a rail of like, comment and share buttons.
 * Taps on the media and the buttons end in the same few handlers: opening goes to the Reels tab,
 * and both the double tap and the heart go through one like function. The like state and count
 * come from a shared switch, and that live count is also passed on to the comments drawer. A
 * playable reel reports when it is seen and in view, which refreshes the creator's like identity
 * and starts the animated avatar.
 */
import { Clapperboard, Layers, MessageCircle, Music, Send } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useReelLikeSwitch } from '#/client/common/creatorLike/useReelLikeSwitch.ts';
import { displayCreator, isCurrentUserCreator, relationshipTarget } from '#/client/common/creatorMatch.ts';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { cx, PersonLine, usePress } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { blankPost } from '#/services/blankPost.ts';
import { copyAndNotify, notify } from '#/services/lib/index.ts';
import type { FeedPost, ReelItem } from '#/services/records.ts';
import { postLink } from '#/services/state/appLinks.ts';
import { useCurrentUserCard, useHandedness } from '#/services/state/currentUserCard.ts';
import { openProfile, openReels } from '#/services/state/navigation.ts';
import { openComments } from '#/services/state/overlays.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { cardHandle, formatEngagement } from './card/labels.ts';
import { isReelClip } from './card/mediaRules.ts';
import { ReelClip, reelPoster } from './video/ReelClip.tsx';

/** Converts the reel to a post for the comments drawer. */
function asPost(reel: ReelItem, likes: number): FeedPost {
  // The like count comes from the caller and not from the reel, so the drawer shows the same
  // number as the card, including a like given a moment ago. An empty location falls back to the
  // creator's, and an empty category to 'Creative'.
  const { id, creator, caption, videoUrl, commentsCount, sharesCount, category } = reel;
  return blankPost({
    id,
    creator,
    caption,
    mediaType: 'video',
    mediaUrls: [videoUrl],
    likes,
    commentsCount,
    shares: sharesCount,
    location: reel.location || creator.location,
    category: category || 'Creative',
  });
}

/**
 * Describes one button of the rail, with the count shown under its icon.
 */
interface RailButtonProps {
  label: string;
  /**
   * Defaults to the label. The like button passes a shorter one, without 'this reel'.
   */
  title?: string;
  /**
   * Left out for Comments and Share, which then get no aria-pressed attribute and are not
   * announced as toggles.
   */
  pressed?: boolean;
  count: number;
  onClick(): void;
  children: ReactNode;
}

/**
 * The aria-label replaces the button's content for screen readers, so the count is repeated in it,
 * as in 'Comments, 12'. It holds the plain number, while the visible text is formatted.
 */
const RailButton = ({ label, title = label, pressed, count, onClick, children }: RailButtonProps) => (
  <button
    type="button"
    aria-label={`${label}, ${count}`}
    title={title}
    aria-pressed={pressed}
    onClick={onClick}
    className="flex min-h-11 min-w-11 flex-col items-center justify-center gap-0.5 text-xs font-bold text-white tabular-nums drop-shadow-[0_1px_4px_rgb(0_0_0/0.6)] transition-transform duration-150 active:scale-90"
  >
    {children}
    {formatEngagement(count)}
  </button>
);

/** A suggested reel in the Home feed. A tap opens it on the Reels tab, a double tap likes it. */
export default function HomeReelCard({ reel }: { reel: ReelItem }) {
  const currentUser = useCurrentUserCard();
  const handedness = useHandedness();
  // Goes to ReelClip, which gets the whole article and not just the media box.
  const card = useRef<HTMLElement>(null);
  // The box in which the burst of a double tap is drawn.
  const media = useRef<HTMLDivElement>(null);
  // Marks where the flying notification starts. It is null until the icon is mounted, so it is
  // checked before use.
  const likeIcon = useRef<HTMLSpanElement>(null);
  // Set by ReelClip alone. A reel shown as a still image leaves it false, so the creator's avatar
  // is not marked active there.
  const [isInView, setIsInView] = useState(false);

  const isOwn = isCurrentUserCreator(reel.creator, currentUser);
  // Used for everything shown about the creator, while ownership above is decided from the reel's
  // own record.
  const creator = displayCreator(reel.creator, currentUser);
  // The identity supplies the like button's icon and wording. It is refreshed when ReelClip
  // reports that the reel was seen.
  const { identity, refresh } = useCreatorLike(creator.id, isOwn);
  const { liked, count, set: setReelLike } = useReelLikeSwitch(reel, { liked: 'Liked Reel', removed: 'Removed Like' });
  const like = (wanted: boolean) => {
    // The animation needs a signed-in user, an active identity and a mounted icon, and plays when
    // liking, not when removing a like. It starts before the switch below changes the state.
    if (wanted && currentUserId() && identity?.isActive && likeIcon.current) startNotificationFly(likeIcon.current, identity.iconEmoji);
    // Runs whatever the conditions above say, so a like without the animation still goes through.
    setReelLike(wanted);
  };

  // Shared by the tap on the media, the audio button and the 'Watch Full Reel' button.
  const open = () => openReels(reel.id);
  // The handlers are spread on the media box, which also contains the caption and the rail.
  const press = usePress({
    onTap: open,
    onDoubleTap(point) {
      // A double tap only adds a like. On a reel that is already liked it leaves the like in
      // place, where calling like(!liked) would remove it, but the burst below still plays.
      if (!liked) like(true);
      if (media.current) burstLike(media.current, point);
    },
    tapDelayMs: 260,
    moveLimit: 4,
  });
  const share = () => copyAndNotify(postLink(reel.id), 'Reel link copied to clipboard', 'Failed to copy link');

  // Used alone as the button's tooltip and with 'this reel' added as its spoken label, so without
  // an active identity that reads 'Like this reel'.
  const likeLabel = identity?.isActive ? identity.actionLabel : 'Like';
  // Without a target there is no account to follow, so the follow button is left out, as it is on
  // the user's own reels.
  const target = relationshipTarget(creator);
  // A reel without a media list counts as 0. The badge with the number appears from 2 items on.
  const items = reel.mediaUrls?.length ?? 0;
  return (
    <article ref={card} aria-label={`Reel by ${creator.name}`} className="px-4 py-3">
      <div ref={media} {...press} className="group relative aspect-9/16 max-h-130 w-full overflow-hidden rounded-media bg-card">
        {isReelClip(reel) ? (
          <ReelClip reel={reel} card={card} onSeen={refresh} onInView={setIsInView} />
        ) : (
          <img
            src={reelPoster(reel) || resolveMediaUrl(reel.mediaUrls?.[0]) || undefined}
            alt="Reel content"
            decoding="async"
            referrerPolicy="no-referrer"
            draggable={false}
            className="absolute inset-0 size-full object-cover"
          />
        )}
        <p className="glass absolute top-3 left-3 flex items-center gap-1.5 rounded-full px-3 py-1.5 text-xs font-bold text-white">
          <Clapperboard aria-hidden size={14} className="text-amber" />
          Reel for You
          {items > 1 && (
            <span className="flex items-center gap-1 border-l border-white/20 pl-1.5">
              <Layers aria-hidden size={13} />
              {items}
            </span>
          )}
        </p>
        <div
          className={cx(
            'absolute inset-x-0 bottom-0 flex items-end gap-2 bg-linear-to-t from-black/80 via-black/60 via-60% to-transparent p-3 pt-24 [--color-muted:var(--color-soft)]',
            handedness === 'left' && 'flex-row-reverse',
          )}
        >
          <div className="min-w-0 flex-1 drop-shadow-md">
            <PersonLine
              name={creator.name}
              handle={creator.username}
              verified={creator.isVerified}
              avatarSize={40}
              avatar={creator.avatar}
              avatarContent={
                creator.videoAvatarUrl && (
                  <AnimatedAvatar
                    videoUrl={resolveMediaUrl(creator.videoAvatarUrl)}
                    imageUrl={creator.avatar}
                    name={creator.name}
                    isActive={isInView}
                    className="size-full object-cover"
                  />
                )
              }
              onOpen={() => openProfile(creator)}
            />
            {reel.caption && (
              <p dir="auto" className="mt-2 line-clamp-2 text-sm text-white">
                {reel.caption}
              </p>
            )}
            <div className="mt-2.5 flex flex-wrap gap-2">
              {isReelClip(reel) && (
                <button
                  type="button"
                  title="Tap to open Reel & Audio details"
                  onClick={open}
                  className="touch-target glass flex h-9 max-w-full min-w-0 items-center gap-1.5 rounded-full px-3 text-xs font-semibold text-white"
                >
                  <Music aria-hidden size={13} className="shrink-0" />
                  <span className="truncate">{reel.musicTitle || 'Original Sound'} • Tap for Audio</span>
                </button>
              )}
              <button
                type="button"
                onClick={open}
                className="touch-target h-9 shrink-0 rounded-full bg-white px-4 text-xs font-bold text-ground"
              >
                Watch Full Reel
              </button>
              {!isOwn && target && (
                <FollowButton
                  accountId={target}
                  name={creator.name}
                  onMedia
                  onToggle={(isFollowing) =>
                    isFollowing
                      ? notify(`Followed ${cardHandle(creator)}`, 'success', { subject: 'follow' })
                      : notify(`Unfollowed ${cardHandle(creator)}`, 'gold', { subject: 'follow' })
                  }
                />
              )}
            </div>
          </div>
          <div className="flex flex-col items-center gap-2">
            <RailButton label={`${likeLabel} this reel`} title={likeLabel} pressed={liked} count={count} onClick={() => like(!liked)}>
              <LikeSign ref={likeIcon} identity={identity} liked={liked} size={26} />
            </RailButton>
            <RailButton label="Comments" count={reel.commentsCount || 0} onClick={() => openComments(asPost(reel, count))}>
              <MessageCircle aria-hidden size={25} />
            </RailButton>
            <RailButton label="Share" count={reel.sharesCount || 0} onClick={share}>
              <Send aria-hidden size={23} />
            </RailButton>
          </div>
        </div>
      </div>
    </article>
  );
}
