import type { Gender } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import type { Provider } from '#/services/auth/platform.ts';
import { signUpMark } from '#/services/auth/providerRedirect.ts';
import type { NoticeKind } from '#/services/lib/index.ts';
import { createStore, type Store } from '#/services/lib/index.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { hasFreshProviderOnboarding, type WumblePicture } from './content.ts';

export type Mood = 'Happy' | 'Sad' | 'Just there';

/** What everybody new goes through, in this order. */
const ONBOARDING = ['mood', 'mood_response', 'name', 'interests', 'future_direction', 'creator_interests', 'promise'] as const;
type OnboardingStep = (typeof ONBOARDING)[number];
export type Step = 'guest_choice' | 'register_entry' | 'login' | 'password_reset' | OnboardingStep | 'submitting' | 'celebration';

/** Who shows the sheet, and what it wants to hear. */
export interface Host {
  mode: 'default' | 'guest_profile';
  onClose(): void;
  onAccountCreated?(user: AuthUser): void;
  onAddToast?(text: string, kind: NoticeKind): void;
}

const EMPTY = {
  error: null as string | null,
  /** What the auth service said last. */
  failure: null as string | null,
  /** What is under way. Until it has ended, nothing else moves the sheet. */
  busy: null as 'register' | 'login' | 'passkey' | 'submit' | Provider | null,
  /** Whom the sheet is for: a user's id, the code of a provider's registration, or nothing for a guest. */
  owner: '',
  /** The account that is being introduced. */
  user: null as AuthUser | null,
  /** Whoever it was for is in. */
  isLeft: false,

  username: '',
  password: '',
  confirmPassword: '',
  birthDate: '',
  gender: '' as Gender | '',
  identifier: '',
  loginPassword: '',

  mood: null as Mood | null,
  name: '',
  /** Begins with "@", or is empty. */
  handle: '',
  asksHandle: false,
  interests: [] as string[],
  futureDirection: [] as string[],
  creatorInterests: [] as string[],
  promise: '',
  emojis: [] as string[],
};

export type WelcomeState = typeof EMPTY & { step: Step };
export type Flow = Store<WelcomeState>;

/** One for each sheet on the page. */
export const createFlow = (): Flow => createStore<WelcomeState>({ ...EMPTY, step: 'register_entry' });

const MOOD_PICTURES: Record<Mood, WumblePicture> = { Happy: 'happy', Sad: 'sad', 'Just there': 'corny' };

export function pictureOf({ step, mood }: Pick<WelcomeState, 'step' | 'mood'>): WumblePicture {
  if (step === 'guest_choice' || step === 'mood') return 'welcome';
  if (step === 'register_entry' || step === 'login' || step === 'password_reset') return 'emailMascot';
  if (step === 'mood_response' && mood) return MOOD_PICTURES[mood];
  if (step === 'name' || step === 'future_direction') return 'saucy';
  return step === 'interests' ? 'mischievous' : 'happy';
}

/** The latest failed attempt of a sheet. The next one does not begin with it. */
let ownFailure: string | null = null;

const isSettled = (): boolean => !['idle', 'loading'].includes(authService.getAuthState().status);

function isOnboardingDue(): boolean {
  const { pendingNativeOnboarding, pendingProviderOnboarding } = authService.getAuthState();
  return pendingNativeOnboarding || pendingProviderOnboarding;
}

/** Begins the onboarding of an account. */
export function introduce(flow: Flow, user: AuthUser, name = user.name): void {
  const gender = user.gender === 'male' || user.gender === 'female' ? user.gender : '';
  const known = { name, handle: user.username, birthDate: user.birthDate ?? '', gender } as const;
  flow.set({ ...EMPTY, ...known, owner: user.id, user, step: 'mood' });
}

/** The session ran out in the middle of the onboarding, from which there is no other way out. */
export const askToSignIn = (flow: Flow, error: string): void =>
  flow.set(({ user }) => ({ ...EMPTY, step: 'login', identifier: user?.username ?? '', error }));

/** Begins with whoever is there: at the door, or in the middle of signing up. Whoever has done so has no business here. */
export function open(flow: Flow, host: Host): void {
  const user = authService.getAuthenticatedUser();
  const registration = authService.getPendingProviderRegistration();
  if (registration) {
    const { name, firstName, lastName } = registration.profile ?? {};
    signUpMark.remove();
    flow.set({ ...EMPTY, owner: registration.code, name: name || [firstName, lastName].filter(Boolean).join(' '), step: 'mood' });
  } else if (user && isOnboardingDue()) {
    introduce(flow, user);
  } else if (user) {
    flow.set({ owner: user.id, user: null, isLeft: true, busy: null, password: '', confirmPassword: '', loginPassword: '' });
    host.onClose();
  } else if (!isSettled() && hasFreshProviderOnboarding()) {
    // The session of a sign-up is on its way, so a form for signing up would only confuse.
    flow.set({ ...EMPTY, owner: 'expected', step: 'mood' });
  } else {
    // A sign-in in the whole window that came to nothing says why.
    const { error: failure } = authService.getAuthState();
    const error = failure === ownFailure ? null : failure;
    flow.set({ ...EMPTY, failure, error, step: host.mode === 'guest_profile' ? 'guest_choice' : 'register_entry' });
  }
}

export const isUnderWay = ({ user, step, isLeft }: WelcomeState): boolean =>
  !isLeft && (user !== null || step === 'submitting' || step === 'celebration');

/** Begins anew when another tab or screen has changed things: by a sign-in, a sign-out, a switch or the end of the onboarding. */
export function follow(flow: Flow, host: Host): void {
  const { busy, step, owner, failure, error, user: introduced } = flow.get();
  if (busy || step === 'celebration' || !isSettled()) return;
  const { user, error: latest } = authService.getAuthState();
  const present = authService.getPendingProviderRegistration()?.code ?? user?.id ?? '';
  if (owner !== present || (introduced && !isOnboardingDue())) open(flow, host);
  else if (!present && latest !== failure) {
    ownFailure = latest;
    flow.set({ failure: latest, error: latest ?? error });
  }
}

const isOnboardingStep = (step: Step): step is OnboardingStep => ONBOARDING.some((one) => one === step);

let recorded: Promise<unknown> = Promise.resolve();

/** Settles when the server knows how far the person has come. */
export const allRecorded = (): Promise<unknown> => recorded;

/** On to the next step. The server hears of it by and by: nobody waits for that, and a failure does not matter. */
export function advance(flow: Flow): void {
  const { step, user } = flow.get();
  const next = isOnboardingStep(step) && ONBOARDING[ONBOARDING.indexOf(step) + 1];
  if (!next) return;
  flow.set({ step: next, error: null });
  const reached = next === 'mood_response' ? 'mood' : next;
  // By its turn another account may be in use, whose finished onboarding this would reopen.
  const isStillOwn = () => authService.getAuthenticatedUser()?.id === user?.id && isOnboardingDue();
  if (user) recorded = recorded.then(() => (isStillOwn() ? authService.updateOnboardingStep(reached) : undefined));
}

function stepBefore({ step, user }: WelcomeState, mode: Host['mode']): Step | null {
  const door = mode === 'guest_profile' ? 'guest_choice' : null;
  if (step === 'register_entry') return door;
  if (step === 'login') return door ?? 'register_entry';
  if (step === 'password_reset') return 'login';
  if (step === 'mood') return user ? null : 'register_entry';
  return (isOnboardingStep(step) && ONBOARDING[ONBOARDING.indexOf(step) - 1]) || null;
}

export const canGoBack = (state: WelcomeState, host: Host): boolean => stepBefore(state, host.mode) !== null;

export function goBack(flow: Flow, host: Host): void {
  const before = stepBefore(flow.get(), host.mode);
  if (!before) return;
  if (flow.get().step === 'mood') {
    // Whoever turns back here gives up the provider and signs up by hand.
    authService.clearPendingProviderRegistration();
    flow.set({ ...EMPTY });
  }
  flow.set({ step: before, error: null });
}
