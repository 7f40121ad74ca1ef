/*
 * Lists sample bookmarks that a search field narrows down, below a button that leads to the real
 * saved posts. The query lives in a panel store, and the matches are worked out from it on each
 * render. Choosing a sample only announces its title; leaving the panel is up to the caller's
 * `onOpenSaved`.
 */
import { Bookmark } from 'lucide-react';
import { announce, panelStore } from '#/client/common/settingsPanel.ts';
import { Button, DemoNote, SearchField, Tag } from '#/client/kit/index.ts';
import { formatHandle, textFilter, useStore } from '#/services/lib/index.ts';

interface SavedItem {
  id: string;
  title: string;
  creator: string;
  category: string;
}

/**
 * The ids serve as React keys, so they must be unique. Creators are stored as bare usernames, and
 * `formatHandle` prepares them for display.
 */
const SAVED_ITEMS: SavedItem[] = [
  {
    id: 's1',
    title: 'Three colours are enough: how a limited palette calms a busy scene',
    creator: 'adunni_paints',
    category: 'Color Theory',
  },
  {
    id: 's2',
    title: 'Give every jump a moment of anticipation before it leaves the ground',
    creator: 'kojo_renders',
    category: '3D Animation',
  },
  { id: 's3', title: 'What the Kelumi ranking notices first, and what it ignores', creator: 'studio_wanjiru', category: 'Creators Tips' },
];

const search = panelStore({ savedItemsQuery: '' });

export default function SavedItemsPanel({ onOpenSaved }: { onOpenSaved(): void }) {
  const query = useStore(search, ({ savedItemsQuery }) => savedItemsQuery);
  const matches = textFilter(query);
  // Only the title and the category are searched. The creator is shown but not passed on, so
  // "kojo_renders" doesn't find its item. If nothing matches, the list is left empty without a
  // message.
  const found = SAVED_ITEMS.filter(({ title, category }) => matches(title, category));
  return (
    <>
      <Button variant="accent" icon={Bookmark} fullWidth onClick={onOpenSaved} className="mb-5">
        Open your saved posts
      </Button>
      <SearchField
        label="Search saved items"
        placeholder="Search bookmarks & watch logs..."
        value={query}
        onChange={(savedItemsQuery) => search.set({ savedItemsQuery })}
      />
      <ul className="mt-4 grid grid-cols-1 gap-2.5">
        {found.map(({ id, title, creator, category }) => (
          <li key={id}>
            <button
              type="button"
              onClick={() => announce(`Loaded bookmarked post "${title}"`)}
              className="surface grid w-full justify-items-start gap-2 p-4 text-left transition-colors hover:bg-raised"
            >
              <Tag>{category}</Tag>
              <span className="font-semibold text-white">{title}</span>
              <span className="text-sm text-muted">Saved from creator {formatHandle(creator)}</span>
            </button>
          </li>
        ))}
      </ul>
      <DemoNote className="mt-5">Demonstration: these items are samples.</DemoNote>
    </>
  );
}
