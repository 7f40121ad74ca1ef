/*
 * Lays out one notification as a list item: a picture, the actor's handle with the text and time,
 * and an optional thumbnail or action at the end. The picture depends on both the section and the
 * type of the notification.
 */
import { Heart } from 'lucide-react';
import type { ReactNode } from 'react';
import { Avatar, cx, type Icon, MediaThumb } from '#/client/kit/index.ts';
import { isVideoUrl } from '#/services/lib/index.ts';
import type { NotificationItem } from '#/services/state/notifications.ts';
import { withoutActor } from './routeNotification.ts';

/**
 * In pixels, equal to the `size-11` of `TypeIcon` at the default root font size. Change both
 * together, or the texts of neighbouring rows no longer line up.
 */
const SIZE = 44;

const NairaSign: Icon = ({ size }) => (
  <svg aria-hidden="true" viewBox="0 0 24 24" width={size} height={size} className="fill-none stroke-current">
    <path d="M7 20V4l10 16V4M3 10h18M3 14h18" strokeWidth="2" strokeLinecap="round" strokeLinejoin="round" />
  </svg>
);

function TypeIcon({ icon: IconComponent, className }: { icon: Icon; className: string }) {
  return (
    <span className={cx('grid size-11 shrink-0 place-items-center rounded-full bg-card', className)}>
      <IconComponent aria-hidden size={20} />
    </span>
  );
}

/**
 * Older likes and tips get an icon for their type. The same types among the highlights, and other
 * types in either section, show the actor's avatar.
 */
function RowImage({ item: { type, section, actorAvatar, actorUsername } }: { item: NotificationItem }) {
  if (section === 'earlier' && type === 'like') return <TypeIcon icon={Heart} className="text-red *:fill-current" />;
  if (section === 'earlier' && type === 'tip') return <TypeIcon icon={NairaSign} className="text-amber" />;
  return <Avatar src={actorAvatar} person={actorUsername} size={SIZE} />;
}

interface NotificationRowProps {
  item: NotificationItem;
  onOpen(): void;
  /** Shown at the end of the row instead of the thumbnail. */
  action?: ReactNode;
}

/**
 * The action is a sibling of the row's button, since a button must not contain another and a tap
 * on the action should not open the notification. A video thumbnail passes no poster, because its
 * URL is not an image.
 */
export function NotificationRow({ item, onOpen, action }: NotificationRowProps) {
  const { mediaThumbnail: thumbnail } = item;
  return (
    <li className="flex items-center gap-3">
      <button type="button" onClick={onOpen} className="flex min-h-17 min-w-0 flex-1 items-center gap-3 rounded-card py-2.5 text-left">
        <RowImage item={item} />
        <span className="min-w-0 flex-1 text-sm wrap-anywhere text-soft">
          <b dir="auto" className="font-bold text-white">
            {item.actorUsername}
          </b>{' '}
          <bdi>{withoutActor(item)}</bdi> <span className="ml-0.5 whitespace-nowrap text-muted">{item.time}</span>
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
