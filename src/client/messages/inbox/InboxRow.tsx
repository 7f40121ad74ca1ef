import { Store } from 'lucide-react';
import { Button, cx, VerifiedBadge } from '#/client/kit/index.ts';
import { type ChatDialogue, unreadOf } from '#/services/chatDialogue.ts';
import { notify } from '#/services/lib/index.ts';
import { loadCreatorDialogues, saveCreatorDialogues } from '#/services/state/localDialogueStore.ts';
import { PartnerAvatar } from '../PartnerAvatar.tsx';

export function RoleBadge({ label, colours = 'bg-orange/20 text-amber' }: { label: string; colours?: string }) {
  return <span className={cx('shrink-0 rounded-full px-2 py-0.5 text-2xs font-extrabold', colours)}>{label}</span>;
}

function RequestStrip({ row: { id, name } }: { row: ChatDialogue }) {
  const answer = (patch: Partial<ChatDialogue>, toast: string) => {
    saveCreatorDialogues(loadCreatorDialogues().map((row) => (row.id === id ? { ...row, ...patch } : row)));
    notify(toast);
  };
  return (
    <div className="flex items-center gap-2 pr-4 pb-3 pl-21">
      <span className="flex-1 text-xs font-bold text-amber">Message Request</span>
      <Button size="small" onClick={() => answer({ rejected: true }, `Declined message request from ${name}.`)}>
        Delete
      </Button>
      <Button
        size="small"
        variant="accent"
        onClick={() => answer({ isRequest: false }, `Accepted request from ${name}! Chat moved to Primary.`)}
      >
        Accept
      </Button>
    </div>
  );
}

interface InboxRowProps {
  row: ChatDialogue;
  /** Shows the role badge and the buttons of a message request. */
  isForCreator: boolean;
  onOpen(row: ChatDialogue): void;
}

export function InboxRow({ row, isForCreator, onOpen }: InboxRowProps) {
  const unread = unreadOf(row);
  return (
    <li>
      <button
        type="button"
        onClick={() => onOpen(row)}
        className="flex w-full items-center gap-3 px-4 py-2.5 text-left -outline-offset-2 transition-colors hover:bg-white/4 active:bg-white/7"
      >
        {row.isStore ? (
          <span className="grid size-14 shrink-0 place-items-center rounded-full bg-card text-amber">
            <Store aria-hidden size={24} />
          </span>
        ) : (
          <PartnerAvatar chat={row} size={56} ring={unread > 0} online={row.activeNow} isActive={false} />
        )}
        <span className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 gap-y-0.5">
          <span className="flex items-center gap-1.5">
            <span dir="auto" className="truncate font-bold text-white">
              {row.name}
            </span>
            {row.isVerified && <VerifiedBadge size={15} />}
            {isForCreator && row.roleBadge && <RoleBadge label={row.roleBadge} colours={row.roleBadgeColor} />}
          </span>
          <span className={cx('text-xs tabular-nums', unread ? 'font-bold text-amber' : 'text-muted')}>{row.time}</span>
          <span
            dir="auto"
            className={cx('truncate text-left text-sm leading-5', unread ? 'font-bold text-white' : 'col-span-2 text-muted')}
          >
            {row.previewText}
          </span>
          {unread > 0 && (
            <span className="accent grid h-5 min-w-5 place-items-center justify-self-end rounded-full px-1.5 text-xs font-extrabold tabular-nums">
              {unread}
              <span className="sr-only"> unread</span>
            </span>
          )}
        </span>
      </button>
      {isForCreator && row.isRequest && <RequestStrip row={row} />}
    </li>
  );
}
