/*
 * Draws the mock ad as a feed card: the advertiser on top, then the caption with its tag, the
 * picture beside a column of counts, and the call to action at the bottom. It holds no state. `ad`
 * supplies the contents, and the remaining props go straight to `LikeButton`, the one part that
 * receives a handler. The displayed likes therefore come from the parent, which has already added
 * the user's own.
 */
import { ChevronRight, Ellipsis, Play, Repeat2, TrendingUp } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Avatar, VerifiedBadge } from '#/client/kit/index.ts';
import type { MockAd } from './mockAd.ts';
import { LikeButton, type MockLike, RailItem, Still } from './parts.tsx';

/** The ad as a card of the Home feed. */
export function FeedAd({ ad, ...like }: { ad: MockAd } & MockLike) {
  // `views` is ready-made text, while `shares` is a plain number. `ad.likes` is left out on
  // purpose of the layout: the count arrives as the separate `likes` prop, and using the ad's own
  // would ignore a like that was just given.
  const { name, handle, avatar, isVerified, title, tag, isReel, shares, views, callToAction } = ad;
  // Renamed with a capital, because JSX takes a lower-case tag for an HTML element and would not
  // render the icon component.
  const { icon: ActionIcon, label, desc } = callToAction;
  // The play badge appears only for a reel, but the progress bar is drawn for every creative and
  // stays at one third, since nothing plays. The menu dots, the tip and the action row are plain
  // elements that look like controls and do nothing when clicked.
  return (
    <article aria-label="Feed card preview" className="rounded-media bg-ground p-3.5">
      <div className="flex items-center gap-2.5">
        <Avatar src={avatar} size={42} />
        <div className="min-w-0 flex-1">
          <p className="flex items-center gap-1.5">
            <span className="truncate font-bold text-white">{name}</span>
            {isVerified && <VerifiedBadge size={14} />}
            <span className="min-w-8 shrink-[2] truncate text-sm text-muted">{handle}</span>
          </p>
          <p className="text-xs text-muted">
            <span className="font-extrabold tracking-wide text-amber uppercase">Sponsored</span> · Just now
          </p>
        </div>
        <Ellipsis aria-hidden size={20} className="shrink-0 text-muted" />
      </div>
      <p className="mt-2.5 text-white">
        {title} <span className="font-semibold text-amber">{tag}</span>
      </p>
      <div className="mt-3 flex items-end gap-2">
        <div className="relative aspect-[4/5] max-h-85 min-w-0 flex-1 overflow-hidden rounded-media">
          <Still ad={ad} />
          <span className="shade-up absolute inset-x-0 bottom-0 h-1/3" />
          {isReel && (
            <span className="accent absolute inset-0 m-auto grid size-14 place-items-center rounded-full">
              <Play aria-hidden size={24} className="ml-0.5 fill-current" />
            </span>
          )}
          <span className="absolute inset-x-3 bottom-3 h-1 overflow-hidden rounded-full bg-white/30">
            <span className="accent block h-full w-1/3 rounded-full" />
          </span>
        </div>
        <div className="flex flex-col items-center gap-3">
          <LikeButton {...like} />
          <RailItem>
            <Repeat2 aria-hidden size={24} />
            {shares}
          </RailItem>
          <RailItem>
            <TrendingUp aria-hidden size={22} className="text-amber" />
            {views}
            <span className="text-2xs font-semibold text-muted">VIEWS</span>
          </RailItem>
          <RailItem>
            <MetallicNairaCoin id="feed-ad" size={34} />
            <span className="text-amber">TIP</span>
          </RailItem>
        </div>
      </div>
      <div className="mt-3 flex items-center gap-3 rounded-card bg-card p-2.5">
        <span className="accent grid size-10 shrink-0 place-items-center rounded-card">
          <ActionIcon aria-hidden size={19} />
        </span>
        <div className="min-w-0 flex-1">
          <p className="truncate text-sm font-bold text-white">{label}</p>
          <p className="truncate text-xs text-muted">{desc}</p>
        </div>
        <span className="flex shrink-0 items-center gap-0.5 rounded-full bg-white py-1.5 pr-2 pl-3 text-xs font-bold text-ground">
          Action
          <ChevronRight aria-hidden size={14} />
        </span>
      </div>
    </article>
  );
}
