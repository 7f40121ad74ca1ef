/*
 * Shows the followers of an account and the accounts it follows in one sheet, with a choice of
 * list and a search field. The sheet holds the chosen kind and the search text, and the inner list
 * holds the people loaded so far and whether more may follow. Pages arrive through `LoadMore`, are
 * turned into profiles and are appended. The search filters only the loaded people, so the list
 * says how many it has searched and offers to load more.
 */
import { Users } from 'lucide-react';
import { useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { LoadMore } from '#/client/common/LoadMore.tsx';
import { Chips, EmptyState, PersonLine, SearchField, Sheet } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { formatHandle, textFilter } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { appendPage } from '#/services/state/pagedList.ts';
import type { FollowListEntry } from '#/shared/wire/social.ts';
import { type Profile, toProfile } from '../profile.ts';

export type FollowListKind = 'followers' | 'following';

const KINDS = [
  { value: 'followers', label: 'Followers' },
  { value: 'following', label: 'Following' },
] as const;

const EMPTY = { followers: 'No followers yet', following: 'Not following anyone yet' };

/**
 * The name falls back with `||`, so an empty display name counts as missing too: the username is
 * used next, then the fixed text.
 */
const toPerson = ({ id, username, display_name, avatar_url, bio, is_verified }: FollowListEntry): Profile =>
  toProfile({
    id,
    username,
    bio,
    name: display_name || username || 'Kelumi creator',
    avatar: avatar_url,
    isVerified: Boolean(is_verified),
  });

interface FollowListSheetProps {
  open: boolean;
  onClose(): void;
  accountId: string;
  initialKind: FollowListKind;
}

export default function FollowListSheet({ open, onClose, accountId, initialKind }: FollowListSheetProps) {
  // `initialKind` counts only when the sheet mounts. A later change of the prop does not switch
  // the list.
  const [kind, setKind] = useState(initialKind);
  const [search, setSearch] = useState('');
  // Closes the sheet before opening the profile, so that it does not stay above the new page.
  const visit = (person: Profile) => {
    onClose();
    openProfile(person);
  };
  // The list is keyed by kind, so switching drops the loaded people and starts again at offset 0.
  // The search text lives out here and survives the switch. It is trimmed, so a query of spaces
  // counts as none.
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title="Followers and following"
      titleHidden
      closeLabel="Close"
      size="medium"
      header={
        <>
          <Chips<FollowListKind> label="List" options={KINDS} value={kind} onChange={setKind} className="mt-1 mr-10 mb-3" />
          <SearchField label={`Search ${kind}`} placeholder={`Search ${kind}...`} value={search} onChange={setSearch} />
        </>
      }
    >
      <FollowList key={kind} kind={kind} accountId={accountId} query={search.trim()} onVisit={visit} />
    </Sheet>
  );
}

/**
 * Serves both as the size requested and as the test for a last page, so the two must stay equal.
 */
const PAGE_SIZE = 50;

interface FollowListProps {
  kind: FollowListKind;
  accountId: string;
  query: string;
  onVisit(person: Profile): void;
}

function FollowList({ kind, accountId, query, onVisit }: FollowListProps) {
  const viewerId = useCurrentUserId();
  const [people, setPeople] = useState<Profile[]>([]);
  // Starts true because `LoadMore` is rendered only while there is more, and it also fetches the
  // first page.
  const [hasMore, setHasMore] = useState(true);
  // The number of people already loaded is the offset of the next page. If a request throws,
  // neither state changes, so the same page can be asked for again.
  const load = async () => {
    const getPage = kind === 'followers' ? socialService.getFollowers : socialService.getFollowing;
    const page = await getPage(accountId, PAGE_SIZE, people.length);
    // A new follower moves the others to the next page.
    setPeople((loaded) => appendPage(loaded, page.map(toPerson)));
    // Looks at the page as received, not at the merged list. With 120 entries the pages hold 50,
    // 50 and 20, and the third ends the list. With exactly 100, a fourth state is not needed: an
    // empty third page ends it.
    setHasMore(page.length === PAGE_SIZE);
  };
  const matches = textFilter(query);
  // The handle is matched in its formatted form, the same text that the row shows.
  const shown = people.filter(({ name, username, bio }) => matches(name, formatHandle(username), bio));
  // False until someone is loaded, so a query typed early does not change the label or report a
  // search of nobody.
  const isSearching = query !== '' && people.length > 0;
  // While searching, `LoadMore` is keyed by the query, so each new query mounts a fresh one that
  // starts with "Search more". The viewer's own row has no follow button. The empty state waits
  // until `hasMore` is false, so it does not flash up before the first page.
  return (
    <div className="relative">
      <ul>
        {shown.map((person) => (
          <li key={person.id}>
            <PersonLine
              name={person.name}
              avatar={person.avatar}
              avatarSize={48}
              verified={person.isVerified}
              detail={
                <span dir="ltr" className="flex gap-1">
                  <span className="max-w-full shrink-0 truncate">{formatHandle(person.username)}</span>
                  {person.bio && '·'}
                  <span dir="auto" className="truncate">
                    {person.bio}
                  </span>
                </span>
              }
              onOpen={() => onVisit(person)}
              className="py-2"
            >
              {person.id !== viewerId && <FollowButton accountId={person.id} name={person.name} className="w-25" />}
            </PersonLine>
          </li>
        ))}
      </ul>
      {isSearching && (hasMore || shown.length === 0) && (
        <p role="status" className="pt-6 text-center text-sm text-muted">
          {hasMore ? `Searched the newest ${people.length}` : 'No one matches that search.'}
        </p>
      )}
      {hasMore && (
        <LoadMore
          key={isSearching ? query : ''}
          at="bottom"
          what="this list"
          startLabel={isSearching ? 'Search more' : undefined}
          load={load}
        />
      )}
      {people.length === 0 && !hasMore && <EmptyState icon={Users} title={EMPTY[kind]} />}
    </div>
  );
}
