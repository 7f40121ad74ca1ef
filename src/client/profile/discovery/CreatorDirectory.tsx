/*
 * Shows the suggested people on a full screen, narrowed by a search text and a category chip that
 * must both match. The filter runs on each render over the list the parent passes in, so nothing
 * is fetched here. Opening a row closes the directory and goes to that person's profile.
 */
import { SearchX } from 'lucide-react';
import { useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { Chips, EmptyState, FullScreen, PersonLine, SearchField } from '#/client/kit/index.ts';
import { formatHandle, textFilter } from '#/services/lib/index.ts';
import { openProfile } from '#/services/state/navigation.ts';
import type { SuggestedCreator } from './suggestions.ts';

/**
 * Each label is also the value compared with a person's category. The comparison is exact, so a
 * label that differs from the category text in the data finds nobody. "All" is the exception and
 * skips the comparison.
 */
const DIRECTORY_CATEGORIES = ['All', 'Tech & Business', 'Fashion & Art', 'Comedy', 'Travel & Culture', 'Literature'].map((label) => ({
  value: label,
  label,
}));

/** All suggestions, with a search field and categories. */
export default function CreatorDirectory({ open, onClose, people }: { open: boolean; onClose(): void; people: SuggestedCreator[] }) {
  // The search text and the chip survive closing for as long as the parent keeps this component
  // mounted.
  const [search, setSearch] = useState('');
  const [chip, setChip] = useState('All');
  const matches = textFilter(search);
  // With "Comedy" chosen, a person from another category is left out even if the name matches the
  // search. The username is searched in its formatted form.
  const matching = people.filter(
    ({ name, username, bio, location, category }) =>
      (chip === 'All' || category === chip) && matches(name, formatHandle(username), bio, location),
  );
  // Closes first, so that the full screen does not stay open over the profile.
  const visit = (person: SuggestedCreator) => {
    onClose();
    openProfile(person);
  };
  return (
    <FullScreen open={open} onClose={onClose} title="Discover African Creators">
      <p className="text-center text-sm text-muted">Top voices in Tech, Fashion, Comedy, Art & Culture</p>
      <SearchField
        label="Search creators"
        placeholder="Search creator by name, handle, country or bio..."
        value={search}
        onChange={setSearch}
        className="mt-4"
      />
      <Chips label="Category" options={DIRECTORY_CATEGORIES} value={chip} onChange={setChip} className="-mx-5 my-3 px-5" />
      {matching.length === 0 && (
        <EmptyState icon={SearchX} title="No creators found">
          Try another search or category.
        </EmptyState>
      )}
      {matching.map((person) => (
        <PersonLine
          key={person.id}
          name={person.name}
          avatar={person.avatar}
          avatarSize={48}
          handle={person.username}
          verified={person.isVerified}
          detail={`${person.location} • ${person.followers} followers`}
          onOpen={() => visit(person)}
          className="py-2.5"
        >
          <FollowButton accountId={person.id} name={person.name} />
        </PersonLine>
      ))}
    </FullScreen>
  );
}
