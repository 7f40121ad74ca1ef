import { useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { Avatar, Button, Chips, SearchField, Sheet, VerifiedBadge } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { failureText } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { openProfile } from '#/services/state/navigation.ts';
import type { FollowListEntry } from '#/shared/wire/social.ts';
import { type Profile, toProfile } from '../profile.ts';
import { useRequest } from '../useRequest.ts';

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
  const [kind, setKind] = useState(initialKind);
  const [search, setSearch] = useState('');
  const { data, error, isLoading, reload } = useRequest(`${kind} ${accountId}`, () =>
    kind === 'followers' ? socialService.getFollowers(accountId) : socialService.getFollowing(accountId),
  );
  const query = search.trim().toLowerCase();
  const people = data
    ?.map(toPerson)
    .filter(({ name, username, bio }) => [name, username, bio].some((text) => text.toLowerCase().includes(query)));
  const note = isLoading ? `Loading ${kind}…` : people?.length === 0 && (query ? 'No one matches that search.' : EMPTY[kind]);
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
      {error !== undefined && (
        <div className="grid justify-items-center gap-4 py-10 text-center">
          <p role="alert" className="text-red-soft">
            {failureText(error, 'Could not load this list.')}
          </p>
          <Button onClick={reload}>Try again</Button>
        </div>
      )}
      <ul>
        {people?.map((person) => (
          <Row key={person.id} person={person} onOpen={() => visit(person)} />
        ))}
      </ul>
    </Sheet>
  );
}

function Row({ person: { id, name, username, avatar, bio, isVerified }, onOpen }: { person: Profile; onOpen(): void }) {
  const isViewer = useCurrentUserId() === id;
  return (
    <li className="flex items-center gap-3 py-2">
      <button type="button" onClick={onOpen} className="flex min-w-0 flex-1 items-center gap-3 rounded-card text-left">
        <Avatar src={avatar} size={48} />
        <span className="min-w-0">
          <span className="flex items-center gap-1.5">
            <span className="truncate font-bold text-white">{name}</span>
            {isVerified && <VerifiedBadge size={13} />}
          </span>
          <span className="block truncate text-sm text-muted">{username || '@'}</span>
          {bio && <span className="block truncate text-sm text-soft">{bio}</span>}
        </span>
      </button>
      {!isViewer && <FollowButton accountId={id} name={name} className="w-25" />}
    </li>
  );
}
