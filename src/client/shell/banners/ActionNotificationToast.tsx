import { Bookmark, BookmarkX, ShieldBan, ShieldCheck, UserCheck, UserMinus, Volume2, VolumeX, X } from 'lucide-react';
import { cx, type Icon, IconButton, useLast } from '#/client/kit/index.ts';
import { type ActionType, useActionNotification } from '#/services/state/actionNotices.ts';

const ICONS: Record<ActionType, Icon> = {
  follow: UserCheck,
  unfollow: UserMinus,
  mute: VolumeX,
  unmute: Volume2,
  block: ShieldBan,
  unblock: ShieldCheck,
  bookmark: Bookmark,
  unbookmark: BookmarkX,
};

/** Actions that turn something on. Their opposites get a grey icon. */
const ACCENTED: readonly ActionType[] = ['bookmark', 'follow', 'mute', 'block'];

/** Confirms a follow, mute, block or bookmark in one line. */
export function ActionNotificationToast() {
  const { currentNotification, dismiss } = useActionNotification();
  const notice = useLast(currentNotification);
  if (!notice) return null;
  const ActionIcon = ICONS[notice.type] ?? ShieldCheck;
  return (
    <div
      key={notice.id}
      role="status"
      inert={!currentNotification}
      className="mx-auto flex max-w-full items-center gap-2.5 rounded-full bg-card py-1 pr-1 pl-2 text-sm font-semibold text-white shadow-[0_12px_40px_rgb(0_0_0/0.5)] ring-1 ring-hairline transition duration-200 inert:-translate-y-5 inert:opacity-0 starting:-translate-y-5 starting:opacity-0"
    >
      <span
        className={cx(
          'grid size-8 shrink-0 place-items-center rounded-full',
          ACCENTED.includes(notice.type) ? 'bg-amber/15 text-amber' : 'bg-raised text-muted',
        )}
      >
        <ActionIcon aria-hidden size={17} className={notice.type === 'bookmark' ? 'fill-current' : undefined} />
      </span>
      <span className="truncate">{notice.message}</span>
      <IconButton label="Dismiss" icon={X} iconSize={16} variant="faint" onClick={dismiss} />
    </div>
  );
}
