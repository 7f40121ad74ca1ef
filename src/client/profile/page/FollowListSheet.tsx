import { Users } from 'lucide-react';
import { useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { Chips, EmptyState, PersonLine, SearchField, Sheet } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { failureText, formatHandle, useRequest } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { openProfile } from '#/services/state/navigation.ts';
import type { FollowListEntry } from '#/shared/wire/social.ts';
import { type Profile, toProfile } from '../profile.ts';
import { LoadFailed } from '../tabs/listStates.tsx';

export type FollowListKind = 'followers' | 'following';

const KINDS = [
  { value: 'followers', label: 'Followers' },
  { value: 'following', label: 'Following' },
] as const;

const EMPTY = { followers: 'No followers yet', following: 'Not following anyone yet' };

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
  const viewerId = useCurrentUserId();
  const [kind, setKind] = useState(initialKind);
  const [search, setSearch] = useState('');
  const { data, error, isLoading, reload } = useRequest(`${kind} ${accountId}`, () =>
    kind === 'followers' ? socialService.getFollowers(accountId) : socialService.getFollowing(accountId),
  );
  const query = search.trim().toLowerCase();
  const people = data
    ?.map(toPerson)
    .filter(({ name, username, bio }) => [name, formatHandle(username), bio].some((text) => text.toLowerCase().includes(query)));
  const note = isLoading ? `Loading ${kind}…` : people?.length === 0 && query && 'No one matches that search.';
  const visit = (person: Profile) => {
    onClose();
    openProfile(person);
  };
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
      {note && (
        <p role="status" className="py-10 text-center text-muted">
          {note}
        </p>
      )}
      {people?.length === 0 && !query && <EmptyState icon={Users} title={EMPTY[kind]} />}
      {error !== undefined && <LoadFailed title={failureText(error, 'Could not load this list.')} onRetry={reload} />}
      <ul>
        {people?.map((person) => (
          <li key={person.id}>
            <PersonLine
              name={person.name}
              avatar={person.avatar}
              avatarSize={48}
              verified={person.isVerified}
              detail={[formatHandle(person.username), person.bio].filter(Boolean).join(' · ')}
              onOpen={() => visit(person)}
              className="py-2"
            >
              {person.id !== viewerId && <FollowButton accountId={person.id} name={person.name} className="w-25" />}
            </PersonLine>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
