/*
 * Shows the contents of the search panel: accounts that match the typed text, then the recent
 * searches. Both parts read the same search store that the header's field writes to, so choosing a
 * recent term fills the field and starts from there. Opening an account leaves the search
 * altogether, while a guest who has typed something is offered sign-in instead of results. The
 * `data-search-stop` attributes mark what the arrow keys of `SearchOverlay` can reach.
 */
import { Clock, X } from 'lucide-react';
import { Button, CountBadge, cx, IconButton, PersonLine, SkeletonRows } from '#/client/kit/index.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { blankCreator } from '#/services/blankCreator.ts';
import { useStore } from '#/services/lib/index.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { openSignIn } from '#/services/state/onboarding.ts';
import {
  clearSearchText,
  closeSearch,
  forgetSearch,
  forgetSearches,
  isAccountName,
  matchingAccounts,
  rememberSearch,
  search,
  setSearchText,
} from '#/services/state/search.ts';
import type { UserSearchResult } from '#/shared/wire/social.ts';

function RecentSearches() {
  // With text in the field, the terms shrink to one scrolling row to leave room for the results.
  // Without it they wrap over several lines.
  const { recent, hasText } = useStore(search, ({ recent, text }) => ({ recent, hasText: text !== '' }));
  const searchAgain = (term: string) => {
    setSearchText(term);
    rememberSearch(term);
  };
  // Each term's button is marked as a stop by itself, not the list as a whole. The arrow keys
  // therefore skip the remove buttons, which Tab still reaches.
  return (
    <section aria-labelledby="recent-searches">
      <div className="flex min-h-11 items-center gap-2">
        <h2 id="recent-searches" className="font-extrabold text-white">
          Recent Searches
        </h2>
        <CountBadge count={recent.length} />
        {recent.length > 0 ? (
          <Button
            id="clear-recent-searches-btn"
            title="Wipe search history"
            variant="quiet"
            size="small"
            onClick={forgetSearches}
            className="-mr-3 ml-auto"
          >
            Clear Recent
          </Button>
        ) : (
          <span className="ml-auto text-sm text-muted">History clean</span>
        )}
      </div>
      {recent.length > 0 ? (
        <ul className={cx('gap-2', hasText ? 'scroll-row -mx-4 px-4' : 'mt-1 flex flex-wrap')}>
          {recent.map((term) => (
            <li key={term} className="flex max-w-full shrink-0 items-center rounded-full bg-card ring-1 ring-hairline ring-inset">
              <button
                type="button"
                data-search-stop
                onClick={() => searchAgain(term)}
                className="flex h-11 min-w-0 items-center gap-1.5 rounded-full pl-3.5 text-sm font-semibold text-soft"
              >
                <Clock aria-hidden size={15} className="shrink-0 text-muted" />
                <span className="truncate">{term}</span>
              </button>
              <IconButton
                title="Remove search term"
                label={`Remove ${term}`}
                icon={X}
                iconSize={15}
                variant="faint"
                onClick={() => forgetSearch(term)}
                className="-ml-1.5"
              />
            </li>
          ))}
        </ul>
      ) : (
        <p className="mt-2 text-muted">No recent searches yet. Search creators, tags, or topics above.</p>
      )}
    </section>
  );
}

/**
 * Remembers the display name, or the username if the name is empty. The text is cleared as well,
 * because it would otherwise go on filtering the posts on Home.
 */
function open(account: UserSearchResult): void {
  rememberSearch(account.name || account.username);
  openProfile(blankCreator(account));
  closeSearch();
  clearSearchText();
}

/**
 * Unlike `open`, this does not clear the text, so the guest's query is not thrown away on the way
 * to the sign-in form.
 */
function SignInToSearch() {
  const signIn = () => {
    closeSearch();
    openSignIn();
  };
  return (
    <div data-search-stops className="mb-1 flex items-center gap-3 rounded-card bg-card py-2 pr-2 pl-4">
      <p role="status" className="flex-1 text-soft">
        Sign in to search people.
      </p>
      <Button variant="accent" size="small" onClick={signIn}>
        Sign in
      </Button>
    </div>
  );
}

function FoundAccounts() {
  const { text, accounts, isSearching, error } = useStore(search, (state) => state);
  const { isAuthenticated } = useAuthState();
  if (!text) return null;
  if (!isAuthenticated) return <SignInToSearch />;
  // With no rows, one of three things follows: a skeleton while searching, then the error if there
  // is one, or else a "no match" message, but only for text that could be an account name. Once
  // there are rows, an error is not shown. The "Profile" button repeats the row's own action, so
  // `tabIndex` and `aria-hidden` keep it from the keyboard, the arrow keys and screen readers.
  const rows = matchingAccounts({ text, accounts });
  return (
    <section aria-labelledby="found-accounts" aria-busy={isSearching} data-search-stops className="mb-1">
      <h2 id="found-accounts" className="mb-1 font-extrabold text-white">
        Creator Profiles Found
      </h2>
      {rows.map((account) => (
        <PersonLine
          key={account.id}
          name={account.name || account.username}
          avatar={account.avatar}
          handle={account.username}
          verified={account.isVerified}
          onOpen={() => open(account)}
          className="py-1.5"
        >
          <Button size="small" aria-hidden tabIndex={-1} onClick={() => open(account)}>
            Profile
          </Button>
        </PersonLine>
      ))}
      {rows.length === 0 && isSearching && <SkeletonRows label="Searching" count={1} />}
      {rows.length === 0 && !isSearching && (error || isAccountName(text)) && (
        <p role="status" className="text-muted">
          {error || `No Kelumi account matches "${text}". Try the exact @username.`}
        </p>
      )}
    </section>
  );
}

/**
 * The arrow keys follow document order, so this order makes them reach people before recent
 * searches.
 */
export default function SearchPanel() {
  return (
    <>
      <FoundAccounts />
      <RecentSearches />
    </>
  );
}
