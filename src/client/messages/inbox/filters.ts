/*
 * Builds the inbox filters for the viewer or the creator side, and applies a chosen one together
 * with the search text. `filtersOf` uses the rows only to count requests for a label. Rejected
 * rows are dropped in `filterDialogues`, so the single filters need not check for them.
 */
import { type ChatDialogue, unreadOf } from '#/services/chatDialogue.ts';
import { textFilter } from '#/services/lib/index.ts';
import type { DialogueSide } from '#/services/state/localDialogueLists.ts';

export interface InboxFilter {
  id: string;
  /** The chip's text, if it is not the id. */
  chip?: string;
  menuLabel: string;
  /**
   * Judged by truthiness, so an optional flag can be returned as it is.
   */
  passes(row: ChatDialogue): unknown;
}

const ALL: InboxFilter = { id: 'All', menuLabel: 'All Chats', passes: () => true };
const UNREAD: InboxFilter = { id: 'Unread', menuLabel: 'Unread Only', passes: unreadOf };
const online = (menuLabel: string): InboxFilter => ({ id: 'Online', menuLabel, passes: (row) => row.activeNow });

export function filtersOf(side: DialogueSide, rows: ChatDialogue[]): InboxFilter[] {
  if (side === 'viewer') {
    return [
      ALL,
      { id: 'Creators', menuLabel: 'Creators', passes: (row) => !row.isStore },
      { id: 'Stores', menuLabel: 'Stores & Orders', passes: (row) => row.isStore },
      UNREAD,
      online('Online Now'),
    ];
  }
  // Rejected requests are hidden from the list and so are not counted either. With 0 the chip
  // falls back to its id, while the menu shows "Requests (0)".
  const requests = rows.filter((row) => row.isRequest && !row.rejected).length;
  return [
    ALL,
    { id: 'Primary', menuLabel: 'Primary / VIP', passes: ({ roleBadge }) => roleBadge === 'Top Fan' || roleBadge === 'Subscriber' },
    { id: 'General', menuLabel: 'General', passes: (row) => !row.isRequest },
    {
      id: 'Requests',
      chip: requests ? `Requests ${requests}` : undefined,
      menuLabel: `Requests (${requests})`,
      passes: (row) => row.isRequest,
    },
    UNREAD,
    online('Active Now'),
  ];
}

export function filterDialogues(rows: ChatDialogue[], filter: InboxFilter | undefined, search: string): ChatDialogue[] {
  const matches = textFilter(search);
  // Without a filter the optional call gives undefined, so the result is empty rather than
  // complete.
  return rows.filter((row) => !row.rejected && filter?.passes(row) && matches(row.name, row.previewText));
}
