import type { Gender } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import { forgetEndedSession } from '#/services/auth/authSession.ts';
import type { Provider } from '#/services/auth/platform.ts';
import { signUpMark } from '#/services/auth/providerRedirect.ts';
import { createStore, formatHandle, type Store } from '#/services/lib/index.ts';
import { onboarding } from '#/services/state/onboarding.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { hasFreshProviderOnboarding, type WumblePicture } from './content.ts';

export type Mood = 'Happy' | 'Sad' | 'Just there';

/** The onboarding steps, in order. */
const ONBOARDING = ['mood', 'mood_response', 'name', 'interests', 'future_direction', 'creator_interests', 'promise'] as const;
type OnboardingStep = (typeof ONBOARDING)[number];
export type Step =
  | 'guest_choice'
  | 'register_entry'
  | 'login'
  | 'password_reset'
  | 'own_account'
  | 'own_password'
  | OnboardingStep
  | 'submitting'
  | 'celebration';

/** What the component that shows the sheet passes in. */
export interface Host {
  mode: 'default' | 'guest_profile';
  onClose(): void;
}

const EMPTY = {
  error: null as string | null,
  /** The auth service's last error that this flow has seen. */
  authError: null as string | null,
  /** The request in flight. While it is set, auth changes do not move the flow. */
  busy: null as 'register' | 'login' | 'passkey' | 'submit' | Provider | null,
  /** Who the flow is for: a user id, a provider registration code, "expected" while a sign-up's session loads, or "" for a guest. */
  owner: '',
  /** The account being onboarded. */
  user: null as AuthUser | null,
  /** The user is signed in and has left the flow. */
  isDone: false,

  username: '',
  password: '',
  confirmPassword: '',
  birthDate: '',
  gender: '' as Gender | '',
  identifier: '',
  loginPassword: '',
  /** The address that the provider vouches for, and the handles of accounts that have typed it but never confirmed it. */
  email: '',
  accounts: [] as string[],

  mood: null as Mood | null,
  name: '',
  handle: '',
  showsHandleField: false,
  interests: [] as string[],
  futureDirection: [] as string[],
  creatorInterests: [] as string[],
  promise: '',
  emojis: [] as string[],
};

export type WelcomeState = typeof EMPTY & { step: Step };
export type Flow = Store<WelcomeState>;

/** Each mounted sheet has its own flow. */
export const createFlow = (): Flow => createStore<WelcomeState>({ ...EMPTY, step: 'register_entry' });

const MOOD_PICTURES: Record<Mood, WumblePicture> = { Happy: 'happy', Sad: 'sad', 'Just there': 'corny' };

export function mascotFor({ step, mood }: Pick<WelcomeState, 'step' | 'mood'>): WumblePicture {
  if (step === 'guest_choice' || step === 'mood') return 'welcome';
  if (['register_entry', 'login', 'password_reset', 'own_account', 'own_password'].includes(step)) return 'emailMascot';
  if (step === 'mood_response' && mood) return MOOD_PICTURES[mood];
  if (step === 'name' || step === 'future_direction') return 'saucy';
  return step === 'interests' ? 'mischievous' : 'happy';
}

/** The last auth error that a sheet has already shown, so that reopening the sheet does not show it again. */
let shownAuthError: string | null = null;

const isSettled = (): boolean => !['idle', 'loading'].includes(authService.getAuthState().status);

function isOnboardingDue(): boolean {
  const { pendingNativeOnboarding, pendingProviderOnboarding } = authService.getAuthState();
  return pendingNativeOnboarding || pendingProviderOnboarding;
}

/** Starts onboarding an account, prefilled from its profile. */
export function startOnboarding(flow: Flow, user: AuthUser, name = user.name): void {
  const gender = user.gender === 'male' || user.gender === 'female' ? user.gender : '';
  const known = { name, handle: user.username, birthDate: user.birthDate ?? '', gender } as const;
  flow.set({ ...EMPTY, ...known, owner: user.id, user, step: 'mood' });
}

/** Picks the first step from the auth state: the entry forms for a guest, onboarding for a new user. Closes for an onboarded user. */
export function open(flow: Flow, host: Host): void {
  const user = authService.getAuthenticatedUser();
  const registration = authService.getPendingProviderRegistration();
  if (registration) {
    const { name, firstName, lastName, email, accounts = [] } = registration.profile ?? {};
    signUpMark.remove();
    flow.set({
      ...EMPTY,
      owner: registration.code,
      name: name || [firstName, lastName].filter(Boolean).join(' '),
      email: email ?? '',
      accounts,
      step: accounts.length > 0 ? 'own_account' : 'mood',
    });
  } else if (user && isOnboardingDue()) {
    startOnboarding(flow, user);
  } else if (user) {
    flow.set({ owner: user.id, user: null, isDone: true, busy: null, password: '', confirmPassword: '', loginPassword: '' });
    host.onClose();
  } else if (!isSettled() && hasFreshProviderOnboarding()) {
    // The session of a provider sign-up is still loading, so skip the sign-up form.
    flow.set({ ...EMPTY, owner: 'expected', step: 'mood' });
  } else {
    // Says why a redirect sign-in failed, or that the session has ended.
    const { error: authError, endedHandle } = authService.getAuthState();
    const error = authError === shownAuthError ? null : authError;
    const isSigningIn = endedHandle || onboarding.get().isForSignIn;
    const entryStep = host.mode === 'guest_profile' ? 'guest_choice' : 'register_entry';
    flow.set({ ...EMPTY, authError, error, identifier: formatHandle(endedHandle), step: isSigningIn ? 'login' : entryStep });
  }
}

export const isInProgress = ({ user, step, isDone }: WelcomeState): boolean =>
  !isDone && (user !== null || step === 'submitting' || step === 'celebration');

/** Restarts the flow when another tab or screen signs in, signs out, switches accounts or finishes the onboarding. */
export function syncWithAuth(flow: Flow, host: Host): void {
  const { busy, step, owner, authError, error, user: onboardingUser } = flow.get();
  if (busy || step === 'celebration' || !isSettled()) return;
  const { error: latest } = authService.getAuthState();
  const currentOwner = authService.getPendingProviderRegistration()?.code ?? authService.getAuthenticatedUser()?.id ?? '';
  if (owner !== currentOwner || (onboardingUser && !isOnboardingDue())) open(flow, host);
  else if (!currentOwner && latest !== authError) {
    shownAuthError = latest;
    flow.set({ authError: latest, error: latest ?? error });
  }
}

const isOnboardingStep = (step: Step): step is OnboardingStep => ONBOARDING.some((one) => one === step);

let saveQueue: Promise<unknown> = Promise.resolve();

/** Settles once all queued progress updates have been sent. */
export const progressSaved = (): Promise<unknown> => saveQueue;

/** Goes to the next step and saves the progress in the background. A failed save is ignored. */
export function advance(flow: Flow): void {
  const { step, user } = flow.get();
  const next = isOnboardingStep(step) && ONBOARDING[ONBOARDING.indexOf(step) + 1];
  if (!next) return;
  flow.set({ step: next, error: null });
  const reached = next === 'mood_response' ? 'mood' : next;
  // Another account may be active by the time this update is sent, and the update would reopen its finished onboarding.
  const isSameAccount = () => authService.getAuthenticatedUser()?.id === user?.id && isOnboardingDue();
  if (user) saveQueue = saveQueue.then(() => (isSameAccount() ? authService.updateOnboardingStep(reached) : undefined));
}

function stepBefore({ step, user, accounts }: WelcomeState, mode: Host['mode']): Step | null {
  const entryStep = mode === 'guest_profile' ? 'guest_choice' : null;
  if (step === 'register_entry') return entryStep;
  if (step === 'login') return entryStep ?? 'register_entry';
  if (step === 'password_reset') return 'login';
  if (step === 'own_account') return 'register_entry';
  if (step === 'own_password') return 'own_account';
  if (step === 'mood' && !user) return accounts.length > 0 ? 'own_account' : 'register_entry';
  return (isOnboardingStep(step) && ONBOARDING[ONBOARDING.indexOf(step) - 1]) || null;
}

export const canGoBack = (state: WelcomeState, host: Host): boolean => stepBefore(state, host.mode) !== null;

export function goBack(flow: Flow, host: Host): void {
  const before = stepBefore(flow.get(), host.mode);
  if (!before) return;
  if (before === 'register_entry' && flow.get().owner) {
    // Abandons the provider sign-up for the password form.
    authService.clearPendingProviderRegistration();
    flow.set({ ...EMPTY });
  }
  if (flow.get().step === 'login') forgetEndedSession();
  flow.set({ step: before, error: null });
}
