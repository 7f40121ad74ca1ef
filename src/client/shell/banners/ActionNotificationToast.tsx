import { Bookmark, BookmarkX, ShieldBan, ShieldCheck, UserCheck, UserMinus, Volume2, VolumeX, X } from 'lucide-react';
import { cx, type Icon, IconButton, Toast, useLast } from '#/client/kit/index.ts';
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
export default function ActionNotificationToast() {
  const { currentNotification, dismiss } = useActionNotification();
  const notice = useLast(currentNotification);
  if (!notice) return null;
  return (
    <Toast
      key={notice.id}
      icon={ICONS[notice.type]}
      tone={ACCENTED.includes(notice.type) ? 'accent' : 'neutral'}
      leaving={!currentNotification}
      action={<IconButton label="Dismiss" icon={X} iconSize={16} variant="faint" onClick={dismiss} />}
      className={cx(notice.type === 'bookmark' && '[&>:first-child>svg]:fill-current', !currentNotification && 'absolute')}
    >
      <span className="block truncate">{notice.message}</span>
    </Toast>
  );
}
