import { Repeat2 } from 'lucide-react';
import { useRef } from 'react';
import { LazyBoundary, onDemand, PersonLine, useVisible } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import type { CardMenuProps } from './CardMenu.tsx';
import { CardMenuButton } from './CardMenuButton.tsx';
import { cardHandle } from './labels.ts';

const AnimatedAvatar = onDemand(() => import('#/client/common/AnimatedAvatar.tsx'));

function VideoAvatar({ videoUrl, imageUrl, name }: { videoUrl: string; imageUrl: string; name: string }) {
  const ref = useRef<HTMLSpanElement>(null);
  const isVisible = useVisible(ref);
  return (
    <span ref={ref} className="block size-full">
      <LazyBoundary errorFallback={() => null}>
        <AnimatedAvatar
          videoUrl={resolveMediaUrl(videoUrl)}
          imageUrl={imageUrl}
          name={`${name} profile video`}
          isActive={isVisible}
          className="size-full object-cover"
        />
      </LazyBoundary>
    </span>
  );
}

/** The "… reposted" line above the header of a repost. */
export function RepostLine({ post }: { post: FeedPost }) {
  const { repostedBy } = post;
  if (!post.isRepost || !repostedBy) return null;
  return (
    <button
      type="button"
      onClick={() => openProfile(repostedBy)}
      className="touch-target flex items-center gap-1.5 self-start pl-1 text-sm font-semibold text-muted"
    >
      <Repeat2 aria-hidden size={15} />
      <bdi>{repostedBy.name}</bdi> reposted {post.isCommentRepost && 'comment'}
    </button>
  );
}

export function PostCardHeader(menu: Omit<CardMenuProps, 'trigger'>) {
  const { post, creator } = menu;
  return (
    <PersonLine
      name={creator.name}
      avatar={creator.avatar}
      avatarContent={
        creator.videoAvatarUrl && <VideoAvatar videoUrl={creator.videoAvatarUrl} imageUrl={creator.avatar} name={creator.name} />
      }
      handle={cardHandle(creator)}
      verified={creator.isVerified}
      time={post.timestamp}
      detail={post.location || undefined}
      ring
      onOpen={() => openProfile(creator)}
    >
      <CardMenuButton menu={menu} id={`post-options-btn-${post.id}`} label="More options" variant="faint" className="-mr-2" />
    </PersonLine>
  );
}
