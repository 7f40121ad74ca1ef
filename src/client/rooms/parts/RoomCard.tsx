import type { ReactNode } from 'react';
import { Avatar, cx } from '#/client/kit/index.ts';
import type { LiveRoom, RoomReplay } from '../records.ts';
import { Aura } from './Aura.tsx';

interface RoomCardProps {
  room: LiveRoom | RoomReplay;
  /** Before the topic. */
  badge?: ReactNode;
  /** At the end of the first line. */
  detail?: string;
  description?: string;
  /** At the end of the host's line. */
  action: ReactNode;
  /** Makes the whole card a button. */
  onOpen?(): void;
}

/** A room or replay in the hub's lists. */
export function RoomCard({ room: { title, topic, host }, badge, detail, description, action, onOpen }: RoomCardProps) {
  const Card = onOpen ? 'button' : 'div';
  return (
    <Card
      {...(onOpen && { type: 'button', onClick: onOpen })}
      className={cx(
        'surface relative isolate block w-full overflow-hidden p-4 text-left',
        onOpen && 'transition duration-150 hover:brightness-115 active:scale-[0.98]',
      )}
    >
      <Aura src={host.avatar} />
      <span className="flex items-center gap-2 text-xs font-semibold text-soft">
        {badge}
        <span className="truncate">{topic}</span>
        {detail && <span className="ml-auto shrink-0 tabular-nums">{detail}</span>}
      </span>
      {/* A card that opens nothing is the only place for the whole title. */}
      <span dir="auto" className={cx('mt-3 block text-lg font-extrabold text-white', onOpen && 'truncate')}>
        {title}
      </span>
      {description && (
        <span dir="auto" className="mt-0.5 line-clamp-2 text-sm text-soft">
          {description}
        </span>
      )}
      <span className="mt-4 flex items-center gap-2.5">
        <Avatar src={host.avatar} size={32} />
        <span dir="auto" className="min-w-0 flex-1 truncate text-left text-sm font-bold text-white">
          {host.name}
        </span>
        {action}
      </span>
    </Card>
  );
}
