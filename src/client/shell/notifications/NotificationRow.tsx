import { Bookmark, DollarSign, Heart } from 'lucide-react';
import type { ReactNode } from 'react';
import { Avatar, cx, type Icon, MediaThumb } from '#/client/kit/index.ts';
import { CREATORS } from '#/services/demo/creators.ts';
import { isVideoUrl } from '#/services/lib/index.ts';
import type { NotificationItem } from '#/services/notificationService.ts';
import { withoutActor } from './routeNotification.ts';

const SIZE = 44;

function Sign({ icon: Shape, className }: { icon: Icon; className: string }) {
  return (
    <span className={cx('grid size-11 shrink-0 place-items-center rounded-full bg-card', className)}>
      <Shape aria-hidden size={20} />
    </span>
  );
}

/** Two of those whom a suggestion may be about. */
function SuggestedPeople() {
  const [first, second] = Object.values(CREATORS).slice(1);
  return (
    <span className="relative size-11 shrink-0">
      <Avatar src={first?.avatar} size={30} className="absolute! top-0 left-0" />
      <Avatar src={second?.avatar} size={30} className="absolute! right-0 bottom-0 ring-2 ring-ground" />
    </span>
  );
}

function Picture({ item: { type, section, actorAvatar } }: { item: NotificationItem }) {
  if (type === 'save') return <Sign icon={Bookmark} className="text-amber" />;
  if (section === 'earlier' && type === 'like') return <Sign icon={Heart} className="text-red *:fill-current" />;
  if (section === 'earlier' && type === 'tip') return <Sign icon={DollarSign} className="text-amber" />;
  if (section === 'featured' && type === 'suggestion') return <SuggestedPeople />;
  return <Avatar src={actorAvatar} size={SIZE} />;
}

interface NotificationRowProps {
  item: NotificationItem;
  onOpen(): void;
  /** Stands at the end, in place of the thumbnail. */
  action?: ReactNode;
}

export function NotificationRow({ item, onOpen, action }: NotificationRowProps) {
  const { mediaThumbnail: thumbnail } = item;
  return (
    <li className="flex items-center gap-3">
      <button type="button" onClick={onOpen} className="flex min-h-17 min-w-0 flex-1 items-center gap-3 rounded-card py-2.5 text-left">
        <Picture item={item} />
        <span className="min-w-0 flex-1 text-sm wrap-anywhere text-soft">
          <b className="font-bold text-white">{item.actorUsername}</b> {withoutActor(item)}{' '}
          <span className="ml-0.5 whitespace-nowrap text-muted">{item.time}</span>
        </span>
        {!action && thumbnail && (
          <MediaThumb
            src={thumbnail}
            poster={isVideoUrl(thumbnail) ? null : thumbnail}
            kind={item.isReel ? 'video' : undefined}
            className="size-12 shrink-0 rounded-card"
          />
        )}
      </button>
      {action}
    </li>
  );
}
