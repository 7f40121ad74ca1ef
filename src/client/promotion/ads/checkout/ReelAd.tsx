/*
 * Draws the mock ad as a full-height reel: the picture at the back, gradients over it to keep the
 * text readable, and the controls and caption on top. It is stateless: like, save and mute are
 * buttons whose values and handlers come from the parent, so they survive a switch to the feed
 * card and back. The other items in the rail are only drawn. Likes arrive through the props that
 * are passed on to `LikeButton`, not from `ad`.
 */
import { Bookmark, ChevronRight, MessageCircle, Plus, Send, SmilePlus, Volume2, VolumeX } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Avatar, cx, IconButton, VerifiedBadge } from '#/client/kit/index.ts';
import type { MockAd } from './mockAd.ts';
import { LikeButton, type MockLike, RailButton, RailItem, Still } from './parts.tsx';

/**
 * The same number for every creative, because the mock ad carries no comment count.
 */
const COMMENTS = 48;
/**
 * The base before the user's own save, fixed for the same reason.
 */
const SAVES = 12;

interface ReelAdProps extends MockLike {
  ad: MockAd;
  isSaved: boolean;
  onSave(): void;
  /**
   * Changes only the button's icon, label and colour.
   */
  isMuted: boolean;
  onMute(): void;
}

/** The ad as a reel. It is a still: there is no sound to unmute. */
export function ReelAd({ ad, isSaved, onSave, isMuted, onMute, ...like }: ReelAdProps) {
  const { name, avatar, isVerified, title, shares, callToAction } = ad;
  // Needs the capital, since JSX would read a lower-case name as an HTML tag.
  const ActionIcon = callToAction.icon;
  // Saving turns 12 into 13 and undoing it gives 12 again. The result is used for both the visible
  // count and the button's label, so the two agree.
  const saves = isSaved ? SAVES + 1 : SAVES;
  // The width limit is worked out from the window's height, so that the 9:16 frame fits the dialog
  // without scrolling. With a height of 800px and a 16px root font, (736 − 214) × 9/16 gives about
  // 294px of width for 522px of height. The clamp keeps the limit between 16rem and 24rem, and on
  // windows up to 21rem wide the frame may take the full width.
  return (
    <article
      aria-label="Reel preview"
      className="relative mx-auto aspect-[9/16] w-full max-w-[clamp(16rem,calc((92dvh-13.375rem)*9/16),24rem)] overflow-hidden rounded-media max-[21rem]:max-w-full"
    >
      <Still ad={ad} />
      <span className="absolute inset-x-0 top-0 h-24 bg-linear-to-b from-black/60 to-transparent" />
      <span className="absolute inset-0 bg-linear-to-l from-black/45 to-transparent to-35%" />
      <span className="absolute inset-x-0 bottom-0 h-3/5 bg-linear-to-t from-black/85 via-black/50 to-transparent" />
      <div className="absolute inset-x-3 top-3 flex items-center justify-between">
        <span className="glass rounded-full px-3 py-1.5 text-xs font-extrabold tracking-wide text-amber uppercase">Sponsored Ad</span>
        <IconButton
          label={isMuted ? 'Unmute' : 'Mute'}
          icon={isMuted ? VolumeX : Volume2}
          iconSize={20}
          variant="glass"
          onClick={onMute}
          className={isMuted ? 'text-soft' : 'text-amber'}
        />
      </div>
      <div className="absolute right-1.5 bottom-4 flex flex-col items-center gap-2.5 drop-shadow-md max-[21rem]:gap-1">
        <span className="relative mb-1.5">
          <Avatar src={avatar} size={42} className="block ring-2 ring-white" />
          <span className="accent absolute -bottom-1.5 left-1/2 grid size-4.5 -translate-x-1/2 place-items-center rounded-full">
            <Plus aria-hidden size={12} strokeWidth={3.5} />
          </span>
        </span>
        <LikeButton {...like} />
        <RailItem>
          <MessageCircle aria-hidden size={24} />
          {COMMENTS}
        </RailItem>
        <RailButton label={`Save, ${saves}`} pressed={isSaved} onClick={onSave} className={isSaved ? 'text-amber' : undefined}>
          <Bookmark aria-hidden size={24} className={cx(isSaved && 'fill-current')} />
          {saves}
        </RailButton>
        <RailItem>
          <MetallicNairaCoin id="reel-ad" size={32} />
          DASH
        </RailItem>
        <RailItem>
          <Send aria-hidden size={22} />
          {shares}
        </RailItem>
        <RailItem>
          <SmilePlus aria-hidden size={22} />
          REACT
        </RailItem>
      </div>
      <div className="absolute right-16 bottom-4 left-3.5 text-white">
        <p className="flex items-center gap-1.5">
          <span className="truncate font-bold">{name}</span>
          {isVerified && <VerifiedBadge size={13} />}
        </p>
        <p className="mt-1 line-clamp-2 text-sm">{title}</p>
        <p className="mt-3 flex items-center gap-2 rounded-full bg-white py-2.5 pr-3 pl-4 text-sm font-bold text-ground">
          <ActionIcon aria-hidden size={17} className="shrink-0" />
          <span className="min-w-0 flex-1 truncate">{callToAction.label}</span>
          <ChevronRight aria-hidden size={17} className="shrink-0" />
        </p>
      </div>
    </article>
  );
}
