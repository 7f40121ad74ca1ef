/*
 * Loads one account's suggestions, keeps them current, and runs the search through the device's
 * contacts. Loaded people, contact matches and hidden ids are separate states, combined on each
 * render with the matches first and the hidden people removed. A contact search goes from the
 * picker through normalization to the server and ends in a notice, except when it is cancelled or
 * outdated.
 */
import { useEffect, useState } from 'react';
import { StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { notify, useSignal } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { mergeCreator, profileUpdated } from '#/services/state/profileUpdated.ts';
import { numbersToMatch, type SuggestedCreator, toSuggestion, withMatchesFirst } from './suggestions.ts';

const sayNoPicker = () => notify('Contact picking is not supported in this app view yet. You can still search Kelumi usernames.', 'info');

/**
 * Undefined means that no search took place, and the caller leaves earlier matches alone. An empty
 * array means that the search ran and found nobody.
 */
async function matchContacts(): Promise<SuggestedCreator[] | undefined> {
  const { pickContacts } = await import('#/services/device/contactPicker.ts');
  const contacts = await pickContacts();
  if (!contacts) return void sayNoPicker();
  // Browsers report a cancelled picker as an empty selection.
  if (contacts.length === 0) return;
  // Each contact can hold several numbers, so the lists are flattened before duplicates are
  // removed.
  const numbers = numbersToMatch(contacts.flat());
  if (numbers.length === 0) return void notify('No supported phone numbers were found in the contacts you selected.', 'info');
  const matches = await whileCurrent(socialService.findContacts(numbers));
  if (matches.length > 0) notify(`Found ${matches.length} people from your selected contacts.`);
  else notify('No selected contacts matched a discoverable Kelumi account with a verified phone number yet.', 'info');
  return matches.map(toSuggestion);
}

/** Tells the user if neither the phone app nor the browser has a contact picker. */
export async function canPickContacts(): Promise<boolean> {
  const { hasContactPicker } = await import('#/services/device/contactPicker.ts');
  const canPick = hasContactPicker();
  if (!canPick) sayNoPicker();
  return canPick;
}

function reportMatchFailure(error: unknown): undefined {
  // An outdated or aborted search is no failure to report. Object() makes reading the name
  // possible even if the thrown value is null or undefined.
  if (error instanceof StaleResponse || Object(error).name === 'AbortError') return;
  console.warn('Contact discovery did not complete:', error);
  notify('We could not match those contacts. Please try again.', 'error');
}

/** One account's suggestions, reloaded whenever the app comes back into view. `list` is undefined during the first load. */
export function useSuggestions(isMember: boolean) {
  // Nothing is loaded for a guest, so undefined would leave the placeholders up for good.
  const [list, setList] = useState<SuggestedCreator[] | undefined>(isMember ? undefined : []);
  const [hiddenIds, setHiddenIds] = useState<string[]>([]);
  const [isMatching, setMatching] = useState(false);

  useEffect(() => {
    if (!isMember) return;
    const load = () =>
      socialService.getPeopleYouMayLove(12).then(
        (cards) => setList(cards.map(toSuggestion)),
        (error: unknown) => {
          console.warn('Could not load real discovery recommendations:', error);
          // A failed first load ends the loading state with an empty list, while a failed reload
          // keeps the people already shown.
          setList((current) => current ?? []);
        },
      );
    // The visibility event also fires when the page is being hidden, and no load is wanted then.
    const reload = () => !document.hidden && load();
    load();
    window.addEventListener('focus', reload);
    document.addEventListener('visibilitychange', reload);
    return () => {
      window.removeEventListener('focus', reload);
      document.removeEventListener('visibilitychange', reload);
    };
  }, [isMember]);
  useSignal(profileUpdated, (update) => update && setList((current) => current?.map((person) => mergeCreator(person, update))));

  // Kept apart from the list, because closing the contact picker brings the app back into view and so reloads it.
  const [matches, setMatches] = useState<SuggestedCreator[]>([]);
  return {
    list: list && withMatchesFirst(matches, list).filter(({ id }) => !hiddenIds.includes(id)),
    isMatching,
    hide(id: string) {
      // Remembering the id removes the card at once and keeps the person out of later reloads
      // while this hook is mounted, even if the server call fails.
      setHiddenIds([...hiddenIds, id]);
      socialService.dismissRecommendation(id).catch((error) => console.warn('Could not persist recommendation dismissal:', error));
    },
    async findPeopleFromContacts() {
      setMatching(true);
      // The catch turns a failure into undefined, so the line that ends the matching state is
      // still reached and the buttons work again.
      const found = await matchContacts().catch(reportMatchFailure);
      // A later search puts its people ahead of those found earlier and does not discard them, up
      // to the shared maximum.
      if (found) setMatches((current) => withMatchesFirst(found, current));
      setMatching(false);
    },
  };
}
