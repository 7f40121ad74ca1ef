/*
 * Lists the accounts the user has blocked, with a search and a button to unblock each. The
 * relationship store supplies ids only, so each row fetches its own public profile into a shared
 * store and draws itself from there. Rows also apply the search themselves, since the list does
 * not know the names.
 */
import { ShieldCheck } from 'lucide-react';
import { useEffect, useState } from 'react';
import { panelStore } from '#/client/common/settingsPanel.ts';
import { Button, DemoNote, EmptyState, PersonLine, SearchField, Skeleton } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/index.ts';
import { formatHandle, textFilter, useStore } from '#/services/lib/index.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';

/**
 * Only the name is required, which lets the placeholder for a failed lookup pass as a person.
 */
interface Person {
  name: string;
  username?: string;
  avatar?: string | null;
}

/** A block must be removable even if its account cannot be looked up. */
const UNKNOWN: Person = { name: 'Unavailable account' };

/** The blocked accounts' public profiles, by id. */
const profiles = panelStore<Record<string, Person>>({});

function BlockedRow({ id, search, onUnblock }: { id: string; search: string; onUnblock(id: string, name?: string): void }) {
  const person = useStore(profiles, (all) => all[id]);
  useEffect(() => {
    // Profiles with a username are reused when the panel opens again. The placeholder has none, so
    // its account is looked up once more on the next mount.
    if (!profiles.get()[id]?.username) authService.getPublicProfile(id).then((found) => profiles.set({ [id]: found ?? UNKNOWN }));
  }, [id]);

  if (!person) return <Skeleton className="h-11 rounded-full" />;
  const { name, avatar } = person;
  const handle = formatHandle(person.username);
  // Returning null leaves the list item empty, and its empty:hidden class then removes it from the
  // layout. A row that is still loading shows its skeleton whatever the search says.
  if (!textFilter(search)(name, handle)) return null;
  return (
    <PersonLine name={name} handle={handle} avatar={avatar}>
      <Button size="small" aria-label={`Unblock ${handle || name}`} onClick={() => onUnblock(id, handle || 'this account')}>
        Unblock
      </Button>
    </PersonLine>
  );
}

export default function BlockedPanel() {
  const { relationships, unblock } = useRelationships();
  const [search, setSearch] = useState('');
  return (
    <>
      <SearchField label="Search blocked creators" placeholder="Search blocked creators..." value={search} onChange={setSearch} />
      {relationships.blocked.length === 0 && <EmptyState icon={ShieldCheck} title="No blocked users listed." />}
      <ul className="mt-4 grid grid-cols-1 gap-4">
        {relationships.blocked.map((id) => (
          <li key={id} className="empty:hidden">
            <BlockedRow id={id} search={search} onUnblock={unblock} />
          </li>
        ))}
      </ul>
      <DemoNote className="mt-5">A block made on another device is listed here once you open that account's profile.</DemoNote>
    </>
  );
}
