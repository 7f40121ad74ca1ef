// The last onboarding step: saving the profile and entering the app.
import { throwConfetti } from '#/client/common/confetti.ts';
import type { AccountResult, ProfileChanges } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import type { Failed } from '#/services/auth/results.ts';
import { buildLegendBio, isUnwrittenBio } from '#/services/auth/userRecord.ts';
import { notify } from '#/services/lib/index.ts';
import { isAdultBirthDate } from '#/shared/agePolicy.ts';
import { celebrationEmojis } from './content.ts';
import { type Flow, type Host, progressSaved, type WelcomeState } from './flow.ts';

/** The name that Wumble addresses the user by. */
export const firstName = (name: string): string => name.trim().split(' ')[0] || 'Friend';

/** Whether the required birth date or gender is missing. Providers supply neither. */
export const lacksDetails = ({ user }: Pick<WelcomeState, 'user'>): boolean => !user?.birthDate || !user.gender;

/** Undefined for a new account whose handle the server makes from the name. */
const chosenHandle = ({ handle, user }: WelcomeState): string | undefined => handle || user?.username;

async function saveProfile(state: WelcomeState): Promise<AccountResult> {
  const { mood, interests, futureDirection, creatorInterests, birthDate, gender } = state;
  // The profile may have been changed since the onboarding began.
  const user = state.user && (authService.getAuthenticatedUser() ?? state.user);
  const name = state.name.trim();
  const username = chosenHandle(state);
  const answers = { callName: firstName(name), username, mood: mood ?? 'Happy', interests, futureDirection, creatorInterests };
  const bio = buildLegendBio(interests, creatorInterests);
  if (user) {
    const changes: ProfileChanges = { ...answers, name: name || user.name };
    if (isUnwrittenBio(user.bio)) changes.bio = bio;
    if (!user.birthDate && birthDate) changes.birthDate = birthDate;
    if (!user.gender && gender) changes.gender = gender;
    return authService.updateProfile(changes);
  }
  if (!isAdultBirthDate(birthDate) || !gender) {
    const error = 'Kelumi accounts are for adults aged 18 and above. Enter your date of birth and select Male or Female.';
    return { success: false, error };
  }
  const providerRegistrationCode = authService.getPendingProviderRegistration()?.code ?? null;
  return authService.registerWithWumble({ ...answers, name, bio, providerRegistrationCode, birthDate, gender });
}

const COLOURS = ['#FF5E00', '#FFAE00', '#FFD700', '#FFFFFF', '#10B981', '#3B82F6', '#EC4899'];

/** Bursts in the centre, from both sides, then in the centre again. With reduced motion only the first burst shows. */
function startConfetti(): void {
  const colors = COLOURS;
  throwConfetti({ colors, particleCount: 120, spread: 100, origin: { x: 0.5, y: 0.6 }, disableForReducedMotion: false });
  setTimeout(() => {
    throwConfetti({ colors, particleCount: 80, spread: 80, angle: 60, origin: { x: 0, y: 0.7 } });
    throwConfetti({ colors, particleCount: 80, spread: 80, angle: 120, origin: { x: 1, y: 0.7 } });
  }, 150);
  setTimeout(() => throwConfetti({ colors, particleCount: 90, spread: 120, origin: { x: 0.5, y: 0.5 } }), 700);
}

/** Saves the profile and shows the celebration. Safe to retry after a failure. */
export async function submit(flow: Flow): Promise<void> {
  if (flow.get().busy) return;
  const { interests, creatorInterests, name } = flow.get();
  flow.set({ step: 'submitting', busy: 'submit', error: null, emojis: celebrationEmojis(interests, creatorInterests) });
  const fail = ({ error }: Failed) => {
    console.error('Wumble registration failed:', error);
    flow.set({ busy: null, error });
  };

  await progressSaved();
  const saved = await saveProfile(flow.get());
  if (!saved.success) return fail(saved);
  const { user } = saved;
  // From here on the account exists, and another attempt must not create it again.
  flow.set({ user, owner: user.id, handle: user.username });
  const completed = await authService.updateOnboardingStep('completed');
  if (!completed.success) return fail(completed);

  flow.set({ step: 'celebration', busy: null });
  startConfetti();
  notify(`Welcome to Kelumi, ${firstName(name)}!`, 'success');
}

/** Returns to the name step and adds a handle field, since the server may have rejected the handle. */
export const changeHandle = (flow: Flow): void =>
  flow.set((state) => ({ step: 'name', error: null, showsHandleField: true, handle: chosenHandle(state) ?? '' }));

export function enterKelumi(flow: Flow, host: Host): void {
  flow.set({ user: null, isDone: true });
  host.onClose();
}
