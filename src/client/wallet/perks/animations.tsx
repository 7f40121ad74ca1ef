import { cx } from '#/client/kit/index.ts';
import { KelumiLottie } from './KelumiLottie.tsx';
import * as documents from './lottieDocuments.ts';

function Tile({ data, glow }: { data: object; glow: string }) {
  return (
    <div aria-hidden className="grid h-24 grid-rows-1 place-items-center select-none *:col-start-1 *:row-start-1">
      <div className={cx('rounded-full blur-xl', glow)} />
      {/* The shapes fill only the middle of their canvas, so the box is larger than the band. */}
      <KelumiLottie animationData={data} className="relative -my-4 size-32" />
    </div>
  );
}

export const BadgeAnimation = () => <Tile data={documents.badgeLottie} glow="size-20 bg-orange/15" />;
export const VoiceAnimation = () => <Tile data={documents.voiceLottie} glow="h-20 w-28 bg-amber/10" />;
export const ProfileColorsAnimation = () => <Tile data={documents.brandingLottie} glow="size-20 bg-orange/15" />;
export const AnalyticsAnimation = () => <Tile data={documents.analyticsLottie} glow="h-20 w-28 bg-amber/15" />;
export const SupporterRoomsAnimation = () => <Tile data={documents.communityLottie} glow="h-20 w-24 bg-orange/15" />;
export const ModerationAnimation = () => <Tile data={documents.communityLottie} glow="size-20 bg-amber/10" />;
export const EmojiPacksAnimation = () => <Tile data={documents.reactionLottie} glow="size-20 bg-orange/15" />;
export const CommentTipsAnimation = () => <Tile data={documents.tipsLottie} glow="size-20 bg-amber/15" />;
export const CustomLikeAnimation = EmojiPacksAnimation;
export const ReactionNotificationAnimation = () => <Tile data={documents.notificationLottie} glow="h-20 w-24 bg-orange/10" />;
export const PostReelBrandingAnimation = () => <Tile data={documents.brandingLottie} glow="h-16 w-32 bg-orange/15" />;
