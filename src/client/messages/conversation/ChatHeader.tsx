/*
 * Renders the top bar of a chat in one of three states, picked from the thread's store. Editing
 * comes first, then a selected message, and otherwise the partner's name with the actions for this
 * chat. The partner bar adapts to the variant, which decides between payment buttons and call
 * buttons, and to `isPersistent`, which separates real conversations from demonstrations.
 */
import { ArrowLeft, ChevronLeft, EllipsisVertical, Phone, Video } from 'lucide-react';
import { Button, cx, IconButton, Menu, useBackGesture, VerifiedBadge } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { focusFromKeyboard, formatHandle, notify, useStore } from '#/services/lib/index.ts';
import { openTip } from '#/services/state/tip.ts';
import { PartnerAvatar } from '../PartnerAvatar.tsx';
import { getPartnerCreatorProfile } from '../partnerProfile.ts';
import { stopEditing } from '../thread/actions.ts';
import { findMessage, openTool, type Thread } from '../thread/thread.ts';
import { MESSAGE_FIELD } from '../tools/index.ts';
import { chatMenu, demoOnly } from './chatMenu.ts';
import { SelectionToolbar } from './SelectionToolbar.tsx';

interface ChatHeaderProps {
  thread: Thread;
  chat: ChatDialogue;
  onBack(): void;
}

export function ChatHeader(props: ChatHeaderProps) {
  const { thread } = props;
  const isEditing = useStore(thread.store, ({ editingKey }) => editingKey !== null);
  // Looks up the message itself and not just its key, because the toolbar needs it. A key that
  // finds no message leaves the partner bar in place.
  const selected = useStore(thread.store, (state) => findMessage(state, state.selectedKey));
  // The hook has to run on every render, so its first argument carries the condition: going back
  // cancels the edit only while there is one.
  useBackGesture(isEditing, () => stopEditing(thread));
  return (
    <header className="flex h-15 items-center px-1">
      {isEditing ? (
        <>
          <IconButton
            label="Cancel Edit"
            icon={ArrowLeft}
            onClick={(event) => {
              // The edit ends before the focus moves, so the field already belongs to the draft
              // again. The field is found by its id because the composer is rendered by the
              // footer, outside this component.
              stopEditing(thread);
              focusFromKeyboard(event, document.getElementById(MESSAGE_FIELD));
            }}
          />
          <h2 className="ml-1 text-lg font-extrabold text-white">Edit message</h2>
        </>
      ) : selected ? (
        <SelectionToolbar thread={thread} message={selected} />
      ) : (
        <PartnerBar {...props} />
      )}
    </header>
  );
}

function PartnerBar({ thread, chat, onBack }: ChatHeaderProps) {
  const { store, variant, isPersistent } = thread;
  // Any value of `disappearing` other than 'Off' counts as a running timer.
  const { isMuted, hasTimer } = useStore(store, (state) => ({ isMuted: state.isMuted, hasTimer: state.disappearing !== 'Off' }));
  // The server does not know who is online.
  const presence = isPersistent ? formatHandle(chat.username) : 'Active now';
  // A demonstration keeps its payment view in the store. `ConversationScreen` mounts
  // `PaymentViews` only for threads that are not persistent, so a real chat has to go through
  // `openTip` instead.
  const tip = () => (isPersistent ? openTip(getPartnerCreatorProfile(chat)) : store.set({ paymentView: { name: 'tip' } }));
  // `call('video')` runs during render and only builds the click handler. The notice sits inside
  // the inner function, so rendering does not raise it.
  const call = (kind: string) => demoOnly(thread, () => notify(`Starting ${kind} call...`), 'send');
  // One list serves two places: icon buttons when the variant has no fan tools, and entries at the
  // top of the menu when it has them. Adding a call here therefore covers both.
  const calls = [
    { label: 'Video Call', icon: Video, onSelect: call('video') },
    { label: 'Audio Call', icon: Phone, onSelect: call('audio') },
  ];
  // "Notifications muted" takes the place of the handle or "Active now". Green is left for a
  // demonstration that is not muted.
  return (
    <>
      <IconButton label="Back" icon={ChevronLeft} iconSize={24} onClick={onBack} />
      <button
        type="button"
        title="Contact Info"
        onClick={() => openTool(thread, { kind: 'details' })}
        className="mr-1 flex h-12 min-w-0 flex-1 items-center gap-2.5 rounded-card text-left"
      >
        <PartnerAvatar chat={chat} size={38} hasTimer={hasTimer} />
        <span className="min-w-0">
          <span className="flex items-center gap-1 leading-5 font-bold text-white">
            <span dir="auto" className="truncate">
              {chat.name}
            </span>
            {chat.isVerified && <VerifiedBadge size={14} />}
          </span>
          <span className={cx('block truncate text-xs', isPersistent || isMuted ? 'text-muted' : 'text-green')}>
            {isMuted ? 'Notifications muted' : presence}
          </span>
        </span>
      </button>
      {variant.hasFanTools && (
        <span className="flex gap-1.5 *:h-8 *:px-2.5 *:text-xs">
          <Button size="small" variant="accent" onClick={tip}>
            Tip
          </Button>
          <Button
            size="small"
            onClick={demoOnly(thread, () => store.set({ paymentView: { name: 'subscription' } }))}
            className="max-[22.5rem]:hidden"
          >
            Sub
          </Button>
        </span>
      )}
      {!variant.hasFanTools &&
        calls.map(({ label, icon, onSelect }) => <IconButton key={label} label={label} icon={icon} iconSize={20} onClick={onSelect} />)}
      <Menu
        trigger={<IconButton label="More options" icon={EllipsisVertical} iconSize={20} />}
        // Beside "Tip" and "Sub", the call buttons would leave no room for the name.
        items={[...(variant.hasFanTools ? calls : []), ...chatMenu(thread, chat, isMuted)]}
      />
    </>
  );
}
