/*
 * Offers accounts to follow in a sideways scrolling row, with placeholders during the first load
 * and an invitation to search the contacts when there is nobody to show. The suggestions hook owns
 * the list. Blocked people are filtered out here on each render, and the same result feeds both
 * the row and the full directory. A contact search passes an account and picker check, then a
 * dialog about what would be sent, and only then opens the picker.
 */
import { BookUser, X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { Avatar, Button, Dialog, IconButton, IconDisc, OverlaySlot, onDemand, Skeleton, VerifiedBadge } from '#/client/kit/index.ts';
import { currentUserId, useIdentityKey } from '#/services/accountScope.ts';
import { formatHandle, notify } from '#/services/lib/index.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import type { SuggestedCreator } from './suggestions.ts';
import { canPickContacts, useSuggestions } from './useSuggestions.ts';

/**
 * Loaded through a dynamic import, which keeps the directory's code out of the carousel's own
 * module.
 */
const CreatorDirectory = onDemand(() => import('./CreatorDirectory.tsx'));

/** Accounts to follow. It fills the height of its parent in every state, so that the posts below it never jump. */
export default function WhoToFollowCarousel() {
  // Nothing is shown without an identity. As the key, it remounts the suggestions when the account
  // changes, so one account's list, hidden ids and open dialogs do not carry over to the next.
  const identity = useIdentityKey();
  return identity && <Suggestions key={identity} isMember={currentUserId() !== ''} />;
}

function Suggestions({ isMember }: { isMember: boolean }) {
  const { list, isMatching, hide, findPeopleFromContacts } = useSuggestions(isMember);
  const { isBlocked } = useRelationships();
  const [isBrowsing, setBrowsing] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const ask = async () => {
    // The order matters: without an account the picker is not even looked up. If there is no
    // picker, the check itself has already told the user, so nothing is left to do here.
    if (requireAccount('Sign in to find your contacts.') && (await canPickContacts())) setAsking(true);
  };
  const stopAsking = () => setAsking(false);
  // Stays undefined during the first load, which is different from empty. If all suggested people
  // are blocked, the result is an empty list and the contacts invitation appears.
  const people = list?.filter(({ id }) => !isBlocked(id));
  const browse = () => {
    setBrowsing(true);
    notify('Opened Discover Africa Creators Directory ✨', 'success', { isOpening: true });
  };

  // The undefined check has to come before the length check. A guest's list starts empty instead
  // of undefined, so a guest sees the invitation straight away and no placeholders.
  const panel = () => {
    if (!people) {
      return (
        <Panel title="Discover creators" text="Finding real Kelumi accounts for you…">
          {[1, 2, 3].map((card) => (
            <Skeleton key={card} className="w-38 shrink-0 rounded-media" />
          ))}
        </Panel>
      );
    }
    if (people.length === 0) return <ContactsPanel isMatching={isMatching} onFind={ask} />;
    // Shown only next to actual suggestions; the invitation has a button of its own. Both contact
    // buttons are disabled during a match, so that a second search cannot start on top of the
    // first.
    const actions = (
      <div className="-mr-2 flex shrink-0 large-text:shrink *:px-2">
        <Button size="small" variant="quiet" disabled={isMatching} onClick={ask}>
          {isMatching ? 'Finding…' : 'Contacts'}
        </Button>
        <Button size="small" variant="quiet" onClick={browse}>
          Show more
        </Button>
      </div>
    );
    return (
      <Panel title="Who to follow" text="Suggested creators for your feed" actions={actions}>
        {people.map((person) => (
          <SuggestionCard key={person.id} person={person} onHide={() => hide(person.id)} />
        ))}
      </Panel>
    );
  };
  return (
    <>
      {panel()}
      <Dialog
        open={isAsking}
        onClose={stopAsking}
        title="Nobody can be found yet"
        actions={
          <>
            <Button variant="accent" onClick={stopAsking}>
              Not now
            </Button>
            <Button
              onClick={() => {
                stopAsking();
                // Started from within the click, because browsers open a contact picker only in
                // response to a user gesture.
                findPeopleFromContacts();
              }}
            >
              Choose contacts
            </Button>
          </>
        }
      >
        Kelumi finds people by their verified phone number, and numbers cannot be verified yet. The numbers you choose would be sent to
        Kelumi for the search, without a result.
      </Dialog>
      <OverlaySlot keep open={isBrowsing} onClose={() => setBrowsing(false)}>
        {(isOpen) => <CreatorDirectory open={isOpen} onClose={() => setBrowsing(false)} people={people ?? []} />}
      </OverlaySlot>
    </>
  );
}

/**
 * Common frame for the placeholders and the cards, so the heading and the row keep their places
 * when the list arrives. The row takes the height left under the heading.
 */
const Panel = ({ title, text, actions, children }: { title: string; text: string; actions?: ReactNode; children: ReactNode }) => (
  <section aria-label={title} className="flex h-full flex-col py-4">
    <div className="flex items-center justify-between gap-x-2 px-4 large-text:flex-wrap">
      <div className="min-w-0">
        <h2 className="text-lg font-extrabold text-white">{title}</h2>
        <p className="truncate text-xs text-muted">{text}</p>
      </div>
      {actions}
    </div>
    <div className="scroll-row mt-3 flex-1 snap-x snap-mandatory scroll-px-4 gap-2.5 px-4">{children}</div>
  </section>
);

/**
 * Remains on screen during a match if the list is still empty, which is why it shows the progress
 * in its own button. People found then replace it with the row of cards.
 */
const ContactsPanel = ({ isMatching, onFind }: { isMatching: boolean; onFind(): void }) => (
  <section aria-label="Find people you know" className="h-full p-4">
    <div className="surface glow flex h-full flex-col items-center justify-center px-4 text-center">
      <IconDisc icon={BookUser} className="mb-4" />
      <h2 className="text-lg font-extrabold text-white">Find people you know</h2>
      <p className="mt-1 mb-4 max-w-80 text-sm text-pretty text-muted">
        Choose contacts from your device to find people who already use Kelumi. We only match the phone numbers you select and do not save
        your address book.
      </p>
      <Button variant="accent" disabled={isMatching} onClick={onFind}>
        {isMatching ? 'Finding people…' : 'Find people from contacts'}
      </Button>
    </div>
  </section>
);

/**
 * The follow and hide buttons are siblings of the large profile button, not children. HTML does
 * not allow nested buttons, and their clicks would otherwise bubble up and open the profile too.
 */
function SuggestionCard({ person, onHide }: { person: SuggestedCreator; onHide(): void }) {
  const { id, name, username, avatar, isVerified, mutualInfo } = person;
  return (
    <div className="surface relative flex w-38 shrink-0 snap-start flex-col p-2.5">
      <button
        type="button"
        onClick={() => openProfile(person)}
        className="flex flex-1 flex-col items-center rounded-card pt-2 *:max-w-full"
      >
        <Avatar src={avatar} person={name} size={72} />
        <span className="mt-2 flex items-center gap-1">
          <span dir="auto" className="truncate text-sm font-bold text-white">
            {name}
          </span>
          {isVerified && <VerifiedBadge size={13} />}
        </span>
        <span className="truncate text-xs text-muted">{formatHandle(username)}</span>
        <span className="mt-1.5 truncate text-2xs font-semibold text-soft">{mutualInfo}</span>
      </button>
      <FollowButton accountId={id} name={name} />
      <IconButton
        label="Hide recommendation"
        icon={X}
        iconSize={16}
        variant="faint"
        onClick={onHide}
        className="absolute -top-0.5 -right-0.5"
      />
    </div>
  );
}
