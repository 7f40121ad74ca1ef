/*
 * Collects the details of an additional account and submits them through `createAccount`. The
 * fields are controlled by the shared switcher state: most belong to its `account` object and go
 * through `change`, while `category` is stored beside it. Submitting passes the switcher and host
 * on, so the values are not gathered from the form elements. Closing or cancelling returns to the
 * list of accounts.
 */
import { handleHint } from '#/client/common/handleHint.ts';
import { Avatar, Button, cx, Field, PasswordField } from '#/client/kit/index.ts';
import { MAX_ACCOUNTS, useActiveAccount } from '#/services/auth/storedAccounts.ts';
import { cleanHandle } from '#/shared/handle.ts';
import { RegistrationDetailsFields } from '../RegistrationDetailsFields.tsx';
import { createAccount, type SwitcherState } from './switcher.ts';
import { ViewHeader } from './ViewHeader.tsx';
import { useSwitcher, type ViewProps } from './view.ts';

/**
 * `join()` without an argument puts commas between the paths, which gives the same format as the
 * environment variable, so one `split` serves both.
 */
const MASCOT_AVATARS = ['happy', 'saucy', 'corny', 'mischievous'].map((mood) => `/wumble_expressions/${mood}.png`).join();
/**
 * A comma-separated list of image URLs. An unset or empty variable falls back to the mascots
 * because of `||`. A URL that itself contains a comma, such as a data URL, would be cut in two.
 */
const PRESET_AVATARS: string[] = (import.meta.env.VITE_PRESET_AVATARS || MASCOT_AVATARS).split(',');

export function CreateAccountView({ switcher, host }: ViewProps) {
  const { account, category, isBusy } = useSwitcher(switcher);
  // At `MAX_ACCOUNTS` the submit button is disabled. The list hides its entry to this view at the
  // same limit, but the count can still change while the form is open.
  const { allAccounts } = useActiveAccount();
  // `account` is replaced as a whole, so the current fields are spread in first: `change({ bio:
  // 'Hi' })` keeps the name and password. The spread uses the object from this render, so two
  // calls in the same handler would lose the first change; pass both fields in one call.
  const change = (changes: Partial<SwitcherState['account']>) => switcher.set({ account: { ...account, ...changes } });
  const close = () => switcher.set({ view: 'accounts' });
  return (
    <>
      <ViewHeader heading="Create New Account" text="Linked to your main profile" onClose={close} />
      <form
        onSubmit={(event) => {
          // Submitting by Enter or by button arrives here, and the default page load would throw
          // away the typed values.
          event.preventDefault();
          createAccount(switcher, host);
        }}
        className="grid gap-4"
      >
        <Field label="Account Name" placeholder="e.g. Kelumi Lagos" required value={account.name} onChange={(name) => change({ name })} />
        <Field
          label="Username handle"
          placeholder="e.g. kelumi_lagos"
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          required
          value={account.username}
          hint={handleHint(account.username)}
          onChange={(text) => change({ username: cleanHandle(text) })}
        />
        <PasswordField
          newPassword
          label="Password"
          placeholder="Create a password (8+ characters)"
          required
          minLength={8}
          value={account.password}
          onChange={(password) => change({ password })}
        />
        <RegistrationDetailsFields
          birthDate={account.birthDate}
          onBirthDateChange={(birthDate) => change({ birthDate })}
          gender={account.gender}
          onGenderChange={(gender) => change({ gender })}
        />
        <Field
          label="Category"
          placeholder="e.g. Creator, Comedy, Fashion, Brand"
          value={category}
          onChange={(text) => switcher.set({ category: text })}
        />
        <Field
          label="Bio"
          rows={2}
          placeholder="Tell people about this account..."
          value={account.bio}
          onChange={(bio) => change({ bio })}
        />
        <fieldset>
          <legend className="mb-2 text-sm font-semibold text-soft">Select Avatar</legend>
          <div className="flex gap-3">
            {PRESET_AVATARS.map((url, index) => {
              // The choice is stored as the URL, not as an index. The URL is also the React key,
              // so the entries of `PRESET_AVATARS` have to differ from each other; a repeated one
              // would be highlighted twice. A stored URL that is not among the presets highlights
              // none.
              const isSelected = url === account.avatarUrl;
              return (
                <button
                  key={url}
                  type="button"
                  aria-label={`Avatar ${index + 1}`}
                  aria-pressed={isSelected}
                  onClick={() => change({ avatarUrl: url })}
                  className={cx(
                    'flex rounded-full ring-offset-2 ring-offset-panel transition',
                    isSelected ? 'ring-2 ring-amber' : 'opacity-55 hover:opacity-100',
                  )}
                >
                  <Avatar src={url} size={60} />
                </button>
              );
            })}
          </div>
        </fieldset>
        <div className="mt-2 flex flex-wrap gap-3 *:flex-1">
          <Button size="large" onClick={close}>
            Cancel
          </Button>
          <Button
            type="submit"
            variant="accent"
            size="large"
            loading={isBusy}
            disabled={allAccounts.length >= MAX_ACCOUNTS || !account.birthDate || !account.gender}
          >
            {isBusy ? 'Creating...' : 'Create Account'}
          </Button>
        </div>
      </form>
    </>
  );
}
