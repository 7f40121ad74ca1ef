/*
 * Chooses the animation, the mock-up and the description that present a perk, going by words in
 * the perk's name. `resolvePerkPreview` tries the entries of `RULES` from top to bottom and falls
 * back to `DEFAULT_PREVIEW`. The order of the rules is therefore part of the logic: a rule placed
 * higher wins over a later one that would match too.
 */
import type { ComponentType } from 'react';
import {
  AnalyticsAnimation,
  BadgeAnimation,
  CommentTipsAnimation,
  CustomLikeAnimation,
  EmojiPacksAnimation,
  ModerationAnimation,
  PostReelBrandingAnimation,
  ProfileColorsAnimation,
  ReactionNotificationAnimation,
  SupporterRoomsAnimation,
  VoiceAnimation,
} from './animations.tsx';
import { BadgeFeedPreview, CustomLikePreview, SupporterPollPreview, VoiceCommentPreview } from './interactiveMockUps.tsx';
import {
  AnalyticsPreview,
  CommentTipsPreview,
  EmojiReactionPreview,
  ModerationPreview,
  PostReelBrandingPreview,
  ProfileBrandingPreview,
  ReactionNotificationPreview,
} from './staticMockUps.tsx';

/**
 * The components are stored, not rendered elements, so looking up a perk renders nothing. They get
 * no props from here and must work without any.
 */
interface PerkPreview {
  animation: ComponentType;
  preview: ComponentType;
  desc: string;
}

/** The first rule with a term that occurs in the perk's name applies. */
const RULES: (PerkPreview & { terms: string[] })[] = [
  {
    terms: ['voice'],
    animation: VoiceAnimation,
    preview: VoiceCommentPreview,
    desc: 'Share up to 60-second voice notes with dynamic animated audio waveforms under any discussion.',
  },
  {
    terms: ['badge beside your username', 'starter'],
    animation: BadgeAnimation,
    preview: BadgeFeedPreview,
    desc: 'Verified Kelumi orange badge displayed beside your handle on every post, reply, and live room.',
  },
  {
    terms: ['colors', 'featured post', 'layout'],
    animation: ProfileColorsAnimation,
    preview: ProfileBrandingPreview,
    desc: 'Frame your creator profile with custom brand orange header accents and pin your standout post.',
  },
  {
    terms: ['analytics', 'earnings', 'revenue', 'churn'],
    animation: AnalyticsAnimation,
    preview: AnalyticsPreview,
    desc: 'Deep performance intelligence tracking audience conversion, tip velocity, and wallet projections.',
  },
  {
    terms: ['supporter-only', 'polls', 'rooms', 'experiences'],
    animation: SupporterRoomsAnimation,
    preview: SupporterPollPreview,
    desc: 'Host locked discussions, private rooms, and exclusive polls for your paying subscriber community.',
  },
  {
    terms: ['moderation'],
    animation: ModerationAnimation,
    preview: ModerationPreview,
    desc: 'Keep your comment sections focused with pinned highlights, slow mode, and automated phrase filters.',
  },
  {
    terms: ['emoji'],
    animation: EmojiPacksAnimation,
    preview: EmojiReactionPreview,
    desc: 'Publish branded creator reaction stickers and emojis that supporters can use across your content.',
  },
  {
    terms: ['notification'],
    animation: ReactionNotificationAnimation,
    preview: ReactionNotificationPreview,
    desc: 'Followers and creators receive personalized alerts in the vocabulary of your niche whenever they interact with your content.',
  },
  {
    terms: ['branding', 'reel'],
    animation: PostReelBrandingAnimation,
    preview: PostReelBrandingPreview,
    desc: 'Seamlessly brands all your Kelumi posts and reels with your unique interaction identity and real-time reaction counts.',
  },
  {
    terms: ['like', 'niche action', 'action tags'],
    animation: CustomLikeAnimation,
    preview: CustomLikePreview,
    desc: 'Personalize how followers react to your content with tailored action tags like Score, Level Up, and Hit.',
  },
];

/**
 * Used when no term occurs in the name, which includes an empty name.
 */
const DEFAULT_PREVIEW: PerkPreview = {
  animation: CommentTipsAnimation,
  preview: CommentTipsPreview,
  desc: 'Earn recognition for thoughtful comments with a dedicated badge and eligible reader tips.',
};

/**
 * Just the perk's name is lowercased, so a term written with a capital in `RULES` could not match.
 * Terms match anywhere, even inside a longer word: "Custom Like on reels" contains both "reel" and
 * "like" and gets the branding rule, because that one comes first. "Like notifications" gets the
 * notification rule for the same reason. The result is the shared rule object itself, so callers
 * must not modify it; in return, the same name yields the same component identities on every
 * render, and React does not remount them.
 */
export function resolvePerkPreview(perkName: string): PerkPreview {
  const name = perkName.toLowerCase();
  return RULES.find(({ terms }) => terms.some((term) => name.includes(term))) ?? DEFAULT_PREVIEW;
}
