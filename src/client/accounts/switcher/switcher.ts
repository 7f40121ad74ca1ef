/*
 * Keeps the account switcher's view and form input in one store and runs its actions. Each action
 * reads its input from the store, returns early while a request of its kind is running, raises its
 * busy flag, awaits authService and lowers the flag again. The outcome shows as a toast or a
 * change of `view`, and a failed request leaves the host open. When a signed-in account lacks a
 * birth date or gender, signIn hands the user to saveDetails through `incomplete`.
 */
import type { Gender } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import { storedSession } from '#/services/auth/authState.ts';
import { NO_CONNECTION } from '#/services/auth/results.ts';
import { accountManager, MAX_ACCOUNTS } from '#/services/auth/storedAccounts.ts';
import type { StoredAccount } from '#/services/auth/userRecord.ts';
import { createStore, failureText, formatHandle, notify, notifyFailure, type Store, type ToastKind } from '#/services/lib/index.ts';
import { isAdultBirthDate } from '#/shared/agePolicy.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';

/**
 * Compared with the untrimmed length, so spaces count: 7 characters are refused and 8 accepted.
 */
const MIN_PASSWORD_LENGTH = 8;

/** Replaces the sheet's previous toast, so that an old error does not outlive a success. */
const announce = (text: string, kind: ToastKind): void => notify(text, kind, { subject: 'accounts' });

/**
 * Whatever contains the switcher. The actions call onClose once there is nothing left for the user
 * to do.
 */
export interface SwitcherHost {
  onClose(): void;
}

/**
 * An empty gender means not chosen yet. Also used to empty the form after an account has been
 * created.
 */
const EMPTY_ACCOUNT = { name: '', username: '', password: '', birthDate: '', gender: '' as Gender | '', bio: '', avatarUrl: '' };

/**
 * SwitcherState is derived from this object, so the casts are needed to give the fields their full
 * range of values; `null` and `undefined` alone would allow nothing else. Password and passkey
 * requests have separate busy flags, so each shows its own progress.
 */
const INITIAL = {
  view: 'accounts' as 'accounts' | 'signIn' | 'reset' | 'details' | 'create' | 'center',
  isBusy: false,
  isPasskeyBusy: false,
  /** Undefined until the server asks for it before it adds a passkey. */
  passkeyPassword: undefined as string | undefined,
  identifier: '',
  password: '',
  /** A signed-in account that still lacks a birth date or gender. */
  incomplete: null as AuthUser | null,
  details: { birthDate: '', gender: '' as Gender | '' },
  account: EMPTY_ACCOUNT,
  category: 'Creator',
};

export type SwitcherState = typeof INITIAL;
export type Switcher = Store<SwitcherState>;

/** The current view and form input, kept while the sheet is closed. */
export const createSwitcher = (): Switcher => createStore<SwitcherState>(INITIAL);

/** Clears the view and form input, so that the next account does not see them. */
export const resetForms = (switcher: Switcher): void =>
  switcher.set(({ isBusy, isPasskeyBusy, category }) => ({ ...INITIAL, isBusy, isPasskeyBusy, category }));

/**
 * Choosing the active account just closes the host, even while a request is running. Otherwise a
 * failed switch is explained by what is left behind: a session still stored means no connection,
 * no session but a username means signing in again, and neither leaves just a message.
 */
export async function switchTo(switcher: Switcher, host: SwitcherHost, account: StoredAccount): Promise<void> {
  if (account.id === authService.getAuthenticatedUser()?.id) return host.onClose();
  if (switcher.get().isBusy) return;
  // Trimmed first, so that a username of spaces counts as missing and never fills the sign-in
  // form.
  const username = account.username.trim();
  switcher.set({ isBusy: true });
  const isSwitched = await authService.switchToStoredAccount(account.id);
  switcher.set({ isBusy: false });
  if (isSwitched) {
    announce(`Switched to ${formatHandle(username)}`, 'success');
    host.onClose();
  } else if (storedSession(account.id)) {
    // It would have been removed if the server had rejected it.
    announce(NO_CONNECTION, 'error');
  } else if (username) {
    switcher.set({ view: 'signIn', identifier: username, password: '' });
  } else {
    announce('This account needs to be signed in before it can be switched to.', 'error');
  }
}

/**
 * The flag is raised before the first await, so a second submit finds it set and sends nothing.
 */
export async function signIn(switcher: Switcher, host: SwitcherHost): Promise<void> {
  const { identifier, password, isBusy } = switcher.get();
  if (isBusy) return;
  // The identifier is checked and sent trimmed. The password is taken exactly as typed, since
  // spaces may be part of it.
  if (!identifier.trim() || !password) return announce('Enter your username/email/phone and password', 'error');
  switcher.set({ isBusy: true });
  try {
    const user = await authService.login({ identifier: identifier.trim(), password });
    // Runs after the login has succeeded; a rejected one jumps to the catch and keeps the input
    // for another try.
    switcher.set({ view: 'accounts', identifier: '', password: '' });
    // With both details known the sign-in is complete. Otherwise the host stays open on the
    // details view, although the user is already signed in.
    if (user.birthDate && user.gender) {
      announce(`Signed in as ${formatHandle(user.username)}`, 'success');
      host.onClose();
    } else {
      // Turns a null gender into the empty string that the form uses for not chosen.
      const gender = user.gender === 'male' || user.gender === 'female' ? user.gender : '';
      switcher.set({ view: 'details', incomplete: user, details: { birthDate: user.birthDate ?? '', gender } });
    }
  } catch (error) {
    announce(failureText(error, 'Invalid login credentials'), 'error');
  }
  switcher.set({ isBusy: false });
}

/**
 * Needs the identifier but no password, and has its own busy flag, so a running password sign-in
 * does not hold it back.
 */
export async function signInWithPasskey(switcher: Switcher, host: SwitcherHost): Promise<void> {
  const { identifier, isPasskeyBusy } = switcher.get();
  if (isPasskeyBusy) return;
  if (!identifier.trim()) return announce('Enter your @username first so Kelumi can find your passkey.', 'error');
  switcher.set({ isPasskeyBusy: true });
  try {
    const user = await authService.loginWithPasskey(identifier.trim());
    announce(`Signed in securely as ${formatHandle(user.username)}`, 'success');
    switcher.set({ view: 'accounts' });
    host.onClose();
  } catch (error) {
    announce(failureText(error, 'Passkey sign-in failed.'), 'error');
  }
  // Reached after success and failure alike, because the catch does not rethrow.
  switcher.set({ isPasskeyBusy: false });
}

/** Sends only the fields that the account is missing. */
export async function saveDetails(switcher: Switcher, host: SwitcherHost): Promise<void> {
  const { incomplete: user, details, isBusy } = switcher.get();
  if (!user || isBusy) return;
  // A value the account already has wins over the form. The request below uses the same test, so a
  // user with a birth date but no gender who picks male sends just { gender: 'male' }.
  const birthDate = user.birthDate || details.birthDate;
  const gender = user.gender || details.gender;
  if (!isAdultBirthDate(birthDate)) {
    return announce('Enter a valid date of birth. Kelumi accounts are for adults aged 18 and above.', 'error');
  }
  if (gender !== 'male' && gender !== 'female') return announce('Select Male or Female to continue.', 'error');

  switcher.set({ isBusy: true });
  // Spreading `false` adds no keys, which leaves out the details that are already known.
  const result = await authService.updateProfile({ ...(!user.birthDate && { birthDate }), ...(!user.gender && { gender }) });
  switcher.set({ isBusy: false });
  // `incomplete` and the form are kept, so the user can save again.
  if (!result.success) return notifyFailure(result, result.error || 'Could not save your account details.', { subject: 'accounts' });
  switcher.set({ view: 'accounts', incomplete: null, details: INITIAL.details });
  announce('Your account details have been saved.', 'success');
  host.onClose();
}

/**
 * Returns the message for the first problem, or null if the form can be sent. The account limit is
 * checked last, so mistakes in the form are reported before it.
 */
function validateAccountForm({ name, username, password, birthDate, gender }: SwitcherState['account']): string | null {
  if (!name.trim() || !username.trim() || password.length < MIN_PASSWORD_LENGTH) {
    return 'Enter a name, username, and a password of at least 8 characters.';
  }
  if (!isAdultBirthDate(birthDate)) return 'Kelumi accounts are for adults aged 18 and above. Enter a valid date of birth.';
  if (!gender) return 'Select Male or Female to continue.';
  // The new account needs a free place, so a list that is exactly full is refused as well.
  return accountManager.getAccounts().length >= MAX_ACCOUNTS ? 'You have reached the account limit.' : null;
}

/**
 * Registers first and stores the bio and category in a second request, which runs as the new
 * account. A rejected registration leaves the form as it was.
 */
export async function createAccount(switcher: Switcher, host: SwitcherHost): Promise<void> {
  const { account, isBusy } = switcher.get();
  if (isBusy) return;
  const problem = validateAccountForm(account);
  if (problem) return announce(problem, 'error');

  const category = switcher.get().category.trim();
  const bio = account.bio.trim();
  // Has to be trimmed before it is split: 'Kelumi Lagos' gives the callName 'Kelumi', while a
  // leading space would make the first part empty.
  const name = account.name.trim();
  switcher.set({ isBusy: true });
  const result = await authService.registerWithWumble({
    name,
    callName: name.split(/\s+/)[0] || name,
    username: account.username,
    password: account.password,
    mood: 'Happy',
    avatarUrl: account.avatarUrl || undefined,
    birthDate: account.birthDate,
    gender: account.gender as Gender,
  });
  if (result.success) {
    // Each default fills in for one empty value when the other is given. An empty bio with the
    // category 'Creator' is sent with the bio 'KELUMI Creator'.
    if (bio || category) await authService.updateProfile({ bio: bio || 'KELUMI Creator', category: category || 'Creator' });
    announce(`Account ${formatHandle(result.user.username)} created.`, 'success');
    // Empties the form, password included, but leaves the category for the next account.
    switcher.set({ view: 'accounts', account: EMPTY_ACCOUNT });
    host.onClose();
  } else {
    announce(result.error || 'Could not create the account. Please try again.', 'error');
  }
  switcher.set({ isBusy: false });
}

/**
 * Works in up to two rounds. The first sends no password; if the server asks for one,
 * `passkeyPassword` becomes an empty string, and the next call sends what has been typed into it.
 * A wrong password in that round is reported as a failure, because the value is no longer
 * undefined.
 */
export async function addPasskey(switcher: Switcher): Promise<void> {
  const { isPasskeyBusy, passkeyPassword } = switcher.get();
  if (isPasskeyBusy) return;
  switcher.set({ isPasskeyBusy: true });
  const result = await authService.setupPasskey(passkeyPassword);
  if (result.success) {
    announce('Passkey added to this device.', 'success');
    // Drops the typed password and makes the next passkey start without one again.
    switcher.set({ passkeyPassword: undefined });
  } else if (result.errorCode === 'INVALID_CURRENT_PASSWORD' && passkeyPassword === undefined) {
    switcher.set({ passkeyPassword: '' });
  } else {
    notifyFailure(result, result.error || 'Could not add passkey.', { subject: 'accounts' });
  }
  switcher.set({ isPasskeyBusy: false });
}
