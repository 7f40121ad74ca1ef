/*
 * Turns a creative and a goal into everything that the preview displays, filling each gap with a
 * fallback so that the views need no checks of their own.
 */
import { formatHandle } from '#/services/lib/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { PromoteCreative } from '../creatives.ts';
import { type CallToAction, goalCallToAction } from './callToAction.ts';

/** The contents of the preview, in both of its views. */
export interface MockAd {
  name: string;
  handle: string;
  avatar: string;
  isVerified: boolean;
  title: string;
  mediaUrl: string;
  isReel: boolean;
  likes: number;
  shares: number;
  /**
   * Text, unlike the other counts, because it is formatted for the locale.
   */
  views: string;
  callToAction: CallToAction;
  tag: string;
}

/** A plausible count for a creative whose own is unknown. */
const shareOfViews = (views: number, percent: number): number => Math.max(1, Math.floor((views * percent) / 100));

export function toMockAd(creative: PromoteCreative, goal: string): MockAd {
  const { creatorName, creatorUsername, creatorAvatar, isVerified, title, type, mediaUrl, views, likesCount, sharesCount } = creative;
  // Resolved first, since the handle and the call to action are built from it too. Without a
  // username, "Studio 9 Beats!" becomes "studio9beats".
  const name = creatorName || 'Kelumi Creator';
  // A known count of zero likes or shares is kept, and only a missing one is estimated. Zero views
  // show the placeholder text instead. An advertiser counts as verified unless the flag is
  // explicitly false.
  return {
    name,
    handle: formatHandle(creatorUsername || name.toLowerCase().replace(/[^a-z0-9]/g, '')),
    avatar: creatorAvatar || mediaUrl || LOGO_URL,
    isVerified: isVerified !== false,
    title,
    mediaUrl,
    isReel: type === 'reel',
    likes: likesCount ?? shareOfViews(views, 18),
    shares: sharesCount ?? shareOfViews(views, 4),
    views: views > 0 ? views.toLocaleString() : '1.2K',
    callToAction: goalCallToAction(goal, name),
    tag: `#Promoted #${goal.replaceAll('_', '')}`,
  };
}
