import { CloudOff, Funnel, MessageCircle, SearchX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { LoadMore } from '#/client/common/LoadMore.tsx';
import { Button, Chips, EmptyState, Menu, SearchField, SkeletonRows } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { useStore } from '#/services/lib/index.ts';
import type { DialogueSide } from '#/services/state/localDialogueLists.ts';
import { loadCreatorDialogues } from '#/services/state/localDialogueStore.ts';
import { onLocalChatsChange } from '../thread/useThread.ts';
import { conversationList, loadOlderConversations, refreshConversations, withUnsent } from './conversationList.ts';
import { DEMO_DIALOGUES } from './demoDialogues.ts';
import { filterDialogues, filtersOf } from './filters.ts';
import { InboxRow } from './InboxRow.tsx';

interface InboxProps {
  searchQuery: string;
  setSearchQuery(text: string): void;
  onOpenChat(row: ChatDialogue): void;
}

/** The Messages tab, for creators and fans alike. */
export function CreatorInbox(props: InboxProps) {
  const [localRows, setLocalRows] = useState(loadCreatorDialogues);
  useEffect(() => onLocalChatsChange(() => setLocalRows(loadCreatorDialogues())), []);
  return <Inbox {...props} side="creator" localRows={localRows} />;
}

/** Where Back leads from a chat that was opened on a profile. */
export const FanInbox = (props: InboxProps) => <Inbox {...props} side="viewer" localRows={DEMO_DIALOGUES} />;

/** Lists the user's conversations, or `localRows` if nobody is signed in. */
function Inbox({
  side,
  localRows,
  searchQuery,
  setSearchQuery,
  onOpenChat,
}: InboxProps & { side: DialogueSide; localRows: ChatDialogue[] }) {
  const server = useStore(conversationList, (state) => state);
  const local = { dialogues: localRows, status: 'ready' as const, cursor: null };
  const { dialogues, status, cursor } = useCurrentUserId() ? withUnsent(server) : local;
  const [filterId, setFilterId] = useState('All');
  const filters = filtersOf(side, dialogues);
  const rows = filterDialogues(
    dialogues,
    filters.find(({ id }) => id === filterId),
    searchQuery,
  );

  const isFiltered = filterId !== 'All' || searchQuery.trim() !== '';

  return (
    <section aria-label="Inbox" className="relative pb-4">
      <header className="sticky top-0 z-10 bg-ground/92 pt-[calc(env(safe-area-inset-top)+1rem)] pb-3 backdrop-blur-xl">
        <h1 className="px-4 text-2xl font-extrabold text-white">Messages</h1>
        <div className="mt-3 flex gap-2 px-4">
          <SearchField
            label="Search chats"
            placeholder="Search chats..."
            value={searchQuery}
            onChange={setSearchQuery}
            className="min-w-0 flex-1"
          />
          <Menu
            trigger={
              <Button icon={Funnel} variant={filterId === 'All' ? 'soft' : 'accent'} className="px-4! text-sm!">
                Filter
              </Button>
            }
            items={filters.map(({ id, menuLabel }) => ({ label: menuLabel, checked: id === filterId, onSelect: () => setFilterId(id) }))}
          />
        </div>
        <Chips
          label="Show"
          options={filters.map(({ id, chip = id }) => ({ value: id, label: chip }))}
          value={filterId}
          onChange={setFilterId}
          className="mt-3 px-4"
        />
      </header>
      <ul>
        {rows.map((row) => (
          <InboxRow key={row.id} row={row} isForCreator={side === 'creator'} onOpen={onOpenChat} />
        ))}
      </ul>
      {cursor !== null && (
        <>
          {isFiltered && <p className="pt-6 text-center text-sm text-soft">Searched the newest {dialogues.length} chats</p>}
          <LoadMore
            key={`${filterId} ${searchQuery}`}
            at="bottom"
            what="older chats"
            startLabel={isFiltered ? 'Search older chats' : undefined}
            load={loadOlderConversations}
          />
        </>
      )}
      {(rows.length === 0 || status !== 'ready') && cursor === null && (
        <NoRows status={status} isFiltered={dialogues.length > 0} isRequests={filterId === 'Requests' && searchQuery.trim() === ''} />
      )}
    </section>
  );
}

interface NoRowsProps {
  status: 'loading' | 'ready' | 'failed';
  isFiltered: boolean;
  isRequests: boolean;
}

function NoRows({ status, isFiltered, isRequests }: NoRowsProps) {
  if (status === 'loading') return <SkeletonRows label="Loading conversations" className="px-4" />;
  if (status === 'failed') {
    return (
      <EmptyState
        icon={CloudOff}
        title="Could not load conversations."
        action={<Button onClick={refreshConversations}>Try again</Button>}
      />
    );
  }
  if (isRequests) return <EmptyState icon={MessageCircle} title="No message requests" />;
  if (isFiltered) return <EmptyState icon={SearchX} title="No chats found" />;
  return (
    <EmptyState icon={MessageCircle} title="No messages yet">
      Open someone's profile and tap Message to start a conversation.
    </EmptyState>
  );
}
