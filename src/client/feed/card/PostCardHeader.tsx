import { Ellipsis, Repeat2 } from 'lucide-react';
import { Suspense, useRef, useState } from 'react';
import { IconButton, onDemand, PersonLine, useVisible } from '#/client/kit/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import type { FeedCardProps } from '../types.ts';
import type { CardMenuProps } from './CardMenu.tsx';
import { cardHandle } from './labels.ts';

const CardMenu = onDemand(() => import('./CardMenu.tsx'));
const AnimatedAvatar = onDemand(() => import('#/client/common/AnimatedAvatar.tsx'));

function MovingPicture({ videoUrl, imageUrl, name }: { videoUrl: string; imageUrl: string; name: string }) {
  const place = useRef<HTMLSpanElement>(null);
  const isVisible = useVisible(place);
  return (
    <span ref={place} className="block size-full">
      <Suspense>
        <AnimatedAvatar
          videoUrl={resolveMediaUrl(videoUrl)}
          imageUrl={imageUrl}
          name={`${name} profile video`}
          isActive={isVisible}
          className="size-full object-cover"
        />
      </Suspense>
    </span>
  );
}

/** Who shared the post with its readers, above the one who wrote it. */
export function RepostLine({ post, onOpenProfile }: FeedCardProps) {
  const { repostedBy } = post;
  if (!post.isRepost || !repostedBy) return null;
  return (
    <button
      type="button"
      onClick={() => onOpenProfile?.(repostedBy)}
      className="touch-target flex items-center gap-1.5 self-start pl-1 text-sm font-semibold text-muted"
    >
      <Repeat2 aria-hidden size={15} />
      {repostedBy.name} reposted {post.isCommentRepost && 'comment'}
    </button>
  );
}

export function PostCardHeader(menu: Omit<CardMenuProps, 'trigger'>) {
  const { card, creator } = menu;
  const { post, onOpenProfile } = card;
  const [isMenuLoaded, setIsMenuLoaded] = useState(false);
  const options = (
    <IconButton
      id={`post-options-btn-${post.id}`}
      label="More options"
      icon={Ellipsis}
      variant="faint"
      aria-haspopup="menu"
      className="-mr-2"
      // The menu is on its way before the finger is up.
      onPointerDown={CardMenu.preload}
      onClick={() => isMenuLoaded || CardMenu.whenLoaded(() => setIsMenuLoaded(true))}
    />
  );
  return (
    <PersonLine
      name={creator.name}
      avatar={creator.avatar}
      picture={creator.videoAvatarUrl && <MovingPicture videoUrl={creator.videoAvatarUrl} imageUrl={creator.avatar} name={creator.name} />}
      handle={cardHandle(creator)}
      verified={creator.isVerified}
      time={post.timestamp}
      detail={post.location || undefined}
      ring
      onOpen={() => onOpenProfile?.(creator)}
    >
      {isMenuLoaded ? (
        <Suspense fallback={options}>
          <CardMenu {...menu} trigger={options} />
        </Suspense>
      ) : (
        options
      )}
    </PersonLine>
  );
}
