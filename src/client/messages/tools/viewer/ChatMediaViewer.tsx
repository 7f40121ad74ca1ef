/*
 * Shows one photo or video of a conversation full screen, with actions to download, share, star,
 * report, reply and react. The item to show comes from `imageItem`, while `message` adds what may
 * have changed since, such as a server id or a new link. Replies and reactions go to the parent
 * through callbacks; stars stay in this device's storage. Which reactions are offered, and what a
 * report is about, depends on whether there is a partner account and a server message.
 */
import { ArrowUp, ChevronLeft, Download, EllipsisVertical, Flag, Forward, Share2, Star } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import { VideoFailure } from '#/client/feed/index.ts';
import { cx, Field, FullScreen, IconButton, Menu } from '#/client/kit/index.ts';
import { keepPerAccount } from '#/services/accountStorage.ts';
import { formatTime, notAvailable, notify, storedList, VIDEO_NAME } from '#/services/lib/index.ts';
import { type ChatMessage, isOwn, triggerHaptic } from '../../chatMessage.ts';
import { downloadMedia, shareMedia } from '../mediaFiles.ts';
import ReportMessageDialog from '../report/ReportMessageDialog.tsx';
import { toggled } from '../toggled.ts';
import type { ChatToolsProps, ViewedMedia } from '../types.ts';

/** Holds message ids, because a media link is private and changes every hour. */
const STARRED_KEY = 'kelumi_starred_media';
/**
 * Read when a viewer mounts and again before each toggle. The ids are stored as strings.
 */
const starredMedia = storedList(STARRED_KEY);
keepPerAccount([STARRED_KEY], () => undefined);

const QUICK_REACTIONS = [
  { label: '❤️', emoji: '❤️' },
  { label: '😂', emoji: '😂' },
];
/**
 * `label` is what the button shows and `emoji` is what it sends, so the last button here reads
 * "😃+" but sends 🥳. `emoji` is also the React key and must be unique in the list.
 */
const LOCAL_REACTIONS = [...QUICK_REACTIONS, { label: '😃+', emoji: '🥳' }];
/** The server has no 🥳 and would store a heart instead. */
const SERVER_REACTIONS = [...QUICK_REACTIONS, { label: '🔥', emoji: '🔥' }];
/**
 * `relative` lifts the media above the invisible backdrop that closes the viewer. Without it, a
 * tap on the picture or on the video controls would hit the backdrop.
 */
const MEDIA = 'relative max-h-full max-w-full object-contain';

interface ChatMediaViewerProps extends Pick<ChatToolsProps, 'onClose' | 'onSendReply' | 'onSendReaction'> {
  isOpen: boolean;
  imageItem: ViewedMedia;
  message: ChatMessage | undefined;
  /** The partner's account, reported when the media has no message on the server. */
  partnerId: string | undefined;
}

/**
 * Mount one viewer for each item. The star, the reply draft and the opening time are set up once
 * at mount and do not follow a changed `imageItem`.
 */
export default function ChatMediaViewer(props: ChatMediaViewerProps) {
  const { isOpen, imageItem, message, partnerId, onClose, onSendReply, onSendReaction } = props;
  const { sender, time, messageId } = imageItem;
  // A pending message's object URL is revoked once it has been sent.
  const url = (imageItem.url.startsWith('blob:') && message?.url) || imageItem.url;
  // The name test also catches a video whose item is not flagged as one. It runs on the resolved
  // `url`, not on the one that the item came with.
  const isVideo = imageItem.isVideo || VIDEO_NAME.test(url);
  // Prefers the server's id and falls back to the local one, turned into a string to match the
  // stored list.
  const starId = message?.serverMessageId ?? String(messageId);
  const [isStarred, setIsStarred] = useState(() => starredMedia.read().includes(starId));
  const [reply, setReply] = useState('');
  const [isReporting, setIsReporting] = useState(false);
  // React calls `Date.now` once, as the initialiser. The time shown for an item without its own
  // therefore stays put when the viewer renders again.
  const [openedAt] = useState(Date.now);
  const video = useRef<HTMLVideoElement>(null);

  // A function, so that the file name gets the time of the press and the link is the one from the
  // latest render.
  const source = () => ({ url, kind: isVideo ? 'video' : 'image', stem: `media-${Date.now()}` });
  const download = () => {
    triggerHaptic();
    downloadMedia(source(), () => notify(isVideo ? 'Downloading video... 📥' : 'Downloading image... 📥', 'gold'));
  };
  const share = () => {
    triggerHaptic();
    shareMedia(source(), () => notify('Image link copied to clipboard 🔗', 'gold'));
  };
  const toggleStar = () => {
    triggerHaptic();
    // Starts from the stored list and not from `isStarred`, so stars added elsewhere since mount
    // are kept. With "b" stored, starring "a" writes "a", "b"; pressing again leaves "b".
    const list = toggled(starredMedia.read(), starId);
    // Leaves before the state changes, so the icon keeps showing what is really stored.
    if (!starredMedia.write(list)) return notify('Could not save the star. Storage on this device is full or blocked.', 'error');
    const isNowStarred = list.includes(starId);
    setIsStarred(isNowStarred);
    notify(isNowStarred ? 'Starred media ⭐' : 'Unstarred media', 'gold', { subject: 'star' });
  };
  // A message known to the server is reported itself, otherwise the partner's account is. With
  // neither there is nothing to open, so only a notice appears. The dialogs at the end of the
  // markup make the same choice.
  const report = () => (message?.serverMessageId || partnerId ? setIsReporting(true) : notAvailable('send'));

  const sendReply = (event: FormEvent) => {
    // Keeps the browser from submitting the form and reloading the page.
    event.preventDefault();
    if (!reply.trim()) return;
    triggerHaptic('send_msg');
    // Not awaited: the viewer closes at once, whatever becomes of the reply.
    onSendReply(reply.trim(), messageId);
    setReply('');
    onClose();
  };
  const react = async (emoji: string) => {
    triggerHaptic();
    // Waits for the outcome, so the toast appears only if the reaction is now set. The viewer
    // stays open either way.
    if (await onSendReaction(emoji, messageId)) notify(`Reacted with ${emoji}`, 'gold', { subject: 'reaction' });
  };

  return (
    <FullScreen open={isOpen} onClose={onClose} bare fullWidth title={isVideo ? 'Video' : 'Photo'}>
      <div className="flex h-full flex-col bg-black pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)]">
        <header className="flex items-center p-2">
          <IconButton label="Back" icon={ChevronLeft} onClick={onClose} />
          <div className="min-w-0 flex-1 px-1">
            <p className="truncate font-bold text-white">{sender || 'You'}</p>
            <p className="text-xs text-muted">{time || `Today, ${formatTime(openedAt)}`}</p>
          </div>
          <IconButton label="Download" icon={Download} iconSize={20} onClick={download} />
          <IconButton label="Share" icon={Share2} iconSize={20} onClick={share} />
          <IconButton
            label="Favorite"
            icon={Star}
            iconSize={20}
            pressed={isStarred}
            onClick={toggleStar}
            className={cx(isStarred && '[&_svg]:fill-amber [&_svg]:text-amber')}
          />
          <Menu
            trigger={<IconButton label="More" icon={EllipsisVertical} iconSize={20} />}
            items={[
              { label: 'Save to Gallery', icon: Download, onSelect: download },
              { label: 'Forward Media', icon: Forward, onSelect: share },
              message && !isOwn(message) && { label: 'Report Media', icon: Flag, danger: true, onSelect: report },
            ]}
          />
        </header>
        <div className="relative flex min-h-0 flex-1 items-center justify-center">
          <div aria-hidden onClick={onClose} className="absolute inset-0" />
          {isVideo ? (
            // Casting would hand the private link to another device.
            <video ref={video} src={url} controls autoPlay playsInline disableRemotePlayback className={MEDIA} />
          ) : (
            <img src={url} alt="Full Media" className={MEDIA} />
          )}
          {isVideo && <VideoFailure video={video} />}
        </div>
        <form onSubmit={sendReply} className="mx-auto flex w-full max-w-column items-center gap-2 p-3">
          <Field
            label="Reply"
            labelHidden
            variant="pill"
            placeholder="Reply..."
            autoComplete="off"
            value={reply}
            onChange={setReply}
            end={
              reply.trim() && (
                <IconButton type="submit" label="Send reply" icon={ArrowUp} iconSize={18} variant="accent" className="-mr-3 size-9!" />
              )
            }
            className="min-w-0 flex-1"
          />
          {(partnerId ? SERVER_REACTIONS : LOCAL_REACTIONS).map(({ label, emoji }) => (
            <button
              key={emoji}
              type="button"
              aria-label={`React with ${emoji}`}
              onClick={() => react(emoji)}
              className="size-11 shrink-0 rounded-full bg-card text-lg whitespace-nowrap text-white transition hover:bg-raised active:scale-90"
            >
              {label}
            </button>
          ))}
        </form>
      </div>
      {message?.serverMessageId ? (
        <ReportMessageDialog messageId={isReporting ? message.serverMessageId : null} onClose={() => setIsReporting(false)} />
      ) : (
        partnerId && (
          <ReportSheet
            open={isReporting}
            onClose={() => setIsReporting(false)}
            contentId={partnerId}
            title="Report account"
            question="Help us understand why you are reporting this account:"
            successMessage={() => 'Report submitted'}
          />
        )
      )}
    </FullScreen>
  );
}
