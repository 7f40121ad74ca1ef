import { Ban, Bell, BellOff, Eye, Images, Lock, Palette, Search, Share2, Shield, User } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button, cx, DemoNote, Dialog, FullScreen, type Icon, IconButton, SettingRow, Switch, VerifiedBadge } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { copyAndNotify, formatHandle, notAvailable, notify } from '#/services/lib/index.ts';
import { contactLink } from '#/services/state/appLinks.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { PartnerAvatar } from '../../PartnerAvatar.tsx';
import ChatThemeSheet from '../theme/ChatThemeSheet.tsx';
import { useChatTheme } from '../theme/chatTheme.ts';
import type { ChatToolsProps } from '../types.ts';
import { blockAndReport } from './blockAndReport.ts';
import { DEMO_STORAGE, LockRow, StorageRow, TimerRow } from './DemoSettings.tsx';
import { galleryItemsOf } from './galleryItems.ts';
import { SharedMedia } from './SharedMedia.tsx';

export default function ConversationDetailsPanel(props: ChatToolsProps & { isOpen: boolean }) {
  const { isOpen, onClose, chat, messages, isPersistent, disappearingMessages } = props;
  const { activeWallpaper } = useChatTheme();
  // No real conversation has these protections, so there they are off and stay off.
  const [switches, setSwitches] = useState({ muted: false, mediaVisibility: !isPersistent, advancedPrivacy: !isPersistent });
  const [storage, setStorage] = useState(DEMO_STORAGE);
  const [lockPin, setLockPin] = useState('');
  const [isThemeOpen, setThemeOpen] = useState(false);
  const [isMediaExpanded, setMediaExpanded] = useState(false);
  const [isConfirming, setConfirming] = useState(false);
  const [isBlocking, setIsBlocking] = useState(false);
  const sharedMedia = useRef<HTMLElement>(null);
  const username = chat.username || DEMO_ACCOUNT.username;
  const hasTimer = disappearingMessages !== 'Off';

  const flip = (name: keyof typeof switches, onNotice: string, offNotice: string) => {
    if (isPersistent) return notAvailable();
    setSwitches({ ...switches, [name]: !switches[name] });
    notify(switches[name] ? offNotice : onNotice, 'success', { subject: 'chat setting' });
  };
  const closeAnd = (action: () => void) => {
    onClose();
    action();
  };
  const copyContactLink = () => copyAndNotify(contactLink(username), 'Thread contact link copied! 📋');
  const showAllMedia = () => {
    setMediaExpanded(true);
    sharedMedia.current?.scrollIntoView({ behavior: 'smooth' });
  };
  const askToBlock = () => {
    triggerHaptic();
    if (isPersistent) setConfirming(true);
    else notAvailable();
  };
  const block = async () => {
    setIsBlocking(true);
    const isBlocked = await blockAndReport(chat, messages);
    setIsBlocking(false);
    setConfirming(false);
    if (isBlocked) closeAnd(props.onBlocked);
  };

  return (
    <FullScreen
      open={isOpen}
      onClose={onClose}
      back
      glow
      title="Contact Info"
      action={<IconButton label="Copy contact link" icon={Share2} iconSize={20} onClick={copyContactLink} />}
    >
      <div className="flex flex-col gap-3">
        <div className="flex flex-col items-center pt-2 pb-2 text-center">
          <PartnerAvatar chat={chat} size={96} online={chat.activeNow && !hasTimer} hasTimer={hasTimer} />
          <h2 className="mt-3 flex max-w-full items-center gap-1.5 text-xl font-extrabold text-white">
            <span dir="auto" className="truncate">
              {chat.name}
            </span>
            {chat.isVerified && <VerifiedBadge size={20} />}
          </h2>
          <p className="text-muted">{formatHandle(username)}</p>
          {!isPersistent && <p className="mt-2 text-sm">3D Generalist & Creative Director • Building digital experiences</p>}
        </div>
        <div className="grid grid-cols-4 gap-2">
          <Shortcut icon={User} label="Profile" onClick={() => closeAnd(props.onViewProfile)} />
          <Shortcut icon={Search} label="Search" onClick={() => closeAnd(props.onOpenSearch)} />
          <Shortcut
            icon={switches.muted ? BellOff : Bell}
            label={switches.muted ? 'Muted' : 'Mute'}
            danger={switches.muted}
            onClick={() => flip('muted', 'Muted notifications for 8 hours', 'Unmuted notifications')}
          />
          <Shortcut icon={Images} label="Media" onClick={showAllMedia} />
        </div>
        <SharedMedia
          loadEarlier={props.loadEarlier}
          ref={sharedMedia}
          items={galleryItemsOf(messages)}
          isExpanded={isMediaExpanded}
          onToggle={() => setMediaExpanded(!isMediaExpanded)}
        />
        <div className="row-group">
          <StorageRow isPersistent={isPersistent} value={storage} onChange={setStorage} />
          <SettingRow
            icon={Palette}
            label="Chat theme"
            hint="Wallpapers, bubble colors & theme presets"
            value={activeWallpaper.name}
            onClick={() => {
              triggerHaptic();
              setThemeOpen(true);
            }}
          />
          <Switch
            className="mx-4 my-0.5"
            icon={Eye}
            label="Media visibility"
            hint="Save newly received media to gallery"
            checked={switches.mediaVisibility}
            onChange={() => flip('mediaVisibility', 'Media visibility turned ON', 'Media visibility turned OFF')}
          />
        </div>
        <div className="row-group">
          <TimerRow isPersistent={isPersistent} value={disappearingMessages} onChange={props.setDisappearingMessages} />
          <LockRow isPersistent={isPersistent} value={lockPin} onChange={setLockPin} />
          <Switch
            className="mx-4 my-0.5"
            icon={Shield}
            label="Advanced chat privacy"
            hint="Protect IP address & prevent link previews"
            checked={switches.advancedPrivacy}
            onChange={() => flip('advancedPrivacy', 'Advanced privacy Active', 'Advanced privacy Disabled')}
          />
        </div>
        <p className="flex items-center gap-3.5 px-4 py-1 text-sm text-muted">
          <Lock aria-hidden size={18} className="shrink-0" />
          Only the people in this conversation can open this thread.
        </p>
        {!isPersistent && <DemoNote className="px-4">Demonstration: this chat and its settings exist only on this device.</DemoNote>}
        <Button variant="danger" icon={Ban} fullWidth onClick={askToBlock}>
          <span className="truncate">Block & Report {chat.name}</span>
        </Button>
      </div>
      <Dialog
        alert
        open={isConfirming}
        onClose={() => setConfirming(false)}
        dismissible={!isBlocking}
        title={`Block ${chat.name}?`}
        actions={
          <>
            <Button disabled={isBlocking} onClick={() => setConfirming(false)}>
              Cancel
            </Button>
            <Button variant="danger" loading={isBlocking} onClick={block}>
              Block & Report
            </Button>
          </>
        }
      >
        You will not see each other's posts and messages any more, and our team will review this conversation. You can unblock {chat.name}{' '}
        at any time.
      </Dialog>
      <ChatThemeSheet isOpen={isThemeOpen} onClose={() => setThemeOpen(false)} />
    </FullScreen>
  );
}

function Shortcut({ icon: IconComponent, label, danger, onClick }: { icon: Icon; label: string; danger?: boolean; onClick(): void }) {
  return (
    <button
      type="button"
      onClick={() => {
        triggerHaptic();
        onClick();
      }}
      className={cx(
        'surface flex h-17 flex-col items-center justify-center gap-1.5 text-xs font-bold transition hover:bg-raised active:scale-95',
        danger ? 'text-red-soft' : 'text-white',
      )}
    >
      <IconComponent aria-hidden size={21} className={cx(!danger && 'text-amber')} />
      {label}
    </button>
  );
}
