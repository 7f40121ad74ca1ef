import { Clock3 } from 'lucide-react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { Avatar } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';

interface PartnerAvatarProps {
  chat: ChatDialogue;
  size: number;
  ring?: boolean;
  online?: boolean;
  /** False holds a video avatar on its first frame. */
  isActive?: boolean;
  /** Adds the badge for disappearing messages. */
  hasTimer?: boolean;
}

export function PartnerAvatar({ chat: { avatar, videoAvatarUrl, name }, isActive, hasTimer, ...look }: PartnerAvatarProps) {
  return (
    <span className="relative flex shrink-0">
      <Avatar src={avatar} person={name} {...look}>
        {videoAvatarUrl && (
          <AnimatedAvatar videoUrl={videoAvatarUrl} imageUrl={avatar} name={name} isActive={isActive} className="size-full object-cover" />
        )}
      </Avatar>
      {hasTimer && (
        <Clock3
          role="img"
          aria-label="Disappearing messages are on"
          className="absolute right-0 bottom-0 size-[38%] max-h-6 max-w-6 rounded-full bg-ground p-0.5 text-amber"
        />
      )}
    </span>
  );
}
