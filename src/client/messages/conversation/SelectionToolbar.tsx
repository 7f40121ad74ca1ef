import { Copy, EllipsisVertical, Flag, Forward, Info, Pencil, Pin, Reply, Star, Trash2, X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { IconButton, Menu, SkipLink, useBackGesture } from '#/client/kit/index.ts';
import { focusText, notify } from '#/services/lib/index.ts';
import { type ChatMessage, isOwn, keyOf } from '../chatMessage.ts';
import { copyMessage, deleteMessage, startEdit, startReply, togglePin, toggleStar } from '../thread/actions.ts';
import { clearSelection, openTool, type Thread } from '../thread/thread.ts';

/** Moves the focus to the toolbar, and back to the message afterwards. A text field keeps it, and with it the phone's keyboard. */
function useToolbarFocus(message: ChatMessage) {
  const toolbar = useRef<HTMLDivElement>(null);
  const key = keyOf(message);
  useEffect(() => {
    if (document.activeElement?.matches(':read-write')) return;
    toolbar.current?.querySelector('button')?.focus();
    return () => {
      const isLost = document.activeElement === document.body;
      if (isLost) focusText(document.querySelector(`[data-key="${CSS.escape(String(key))}"]`));
    };
  }, [key]);
  return toolbar;
}

/** Replaces the header while a message is selected. */
export function SelectionToolbar({ thread, message }: { thread: Thread; message: ChatMessage }) {
  const { serverMessageId, time, status = 'delivered' } = message;
  const info = status === 'sending' ? 'Status: sending' : `Sent: ${time || 'Today'} • Status: ${status}`;
  const toolbar = useToolbarFocus(message);
  useBackGesture(true, () => clearSelection(thread));
  const act = (action: (thread: Thread, message: ChatMessage) => unknown) => () => {
    clearSelection(thread);
    action(thread, message);
  };
  return (
    <div
      ref={toolbar}
      role="toolbar"
      aria-label="Selected message"
      onKeyDown={({ key }) => key === 'Escape' && clearSelection(thread)}
      className="flex min-w-0 flex-1 items-center"
    >
      <IconButton label="Cancel Selection" icon={X} onClick={() => clearSelection(thread)} />
      <SkipLink to="[aria-label=Reactions] button">React</SkipLink>
      <span className="ml-1 flex-1 text-lg font-extrabold text-white">1</span>
      <IconButton label="Reply" icon={Reply} iconSize={21} onClick={act(startReply)} />
      <IconButton label="Star" icon={Star} iconSize={20} onClick={act(toggleStar)} />
      {serverMessageId && !isOwn(message) && (
        <IconButton
          label="Report message"
          icon={Flag}
          iconSize={20}
          onClick={act(() => openTool(thread, { kind: 'report', messageId: serverMessageId }))}
        />
      )}
      {(isOwn(message) || !thread.isPersistent) && <IconButton label="Delete" icon={Trash2} iconSize={20} onClick={act(deleteMessage)} />}
      <IconButton label="Forward" icon={Forward} iconSize={21} onClick={act(() => copyMessage(message, 'Message copied to forward'))} />
      <Menu
        trigger={<IconButton label="More options" icon={EllipsisVertical} iconSize={20} />}
        items={[
          { label: 'Message info', icon: Info, onSelect: act(() => notify(info, 'gold')) },
          { label: 'Copy', icon: Copy, onSelect: act(() => copyMessage(message, 'Message copied to clipboard')) },
          ...(isOwn(message) ? [{ label: 'Edit', icon: Pencil, onSelect: act(startEdit) }] : []),
          { label: 'Pin message', icon: Pin, onSelect: act(togglePin) },
        ]}
      />
    </div>
  );
}
