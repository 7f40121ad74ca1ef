// The end of the onboarding: the profile is saved and the person is in.

import type { AccountResult, ProfileChanges } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import type { Failed } from '#/services/auth/results.ts';
import { bareHandle, buildLegendBio, isUnwrittenBio } from '#/services/auth/userRecord.ts';
import { isAdultBirthDate } from '#/shared/agePolicy.ts';
import { startConfetti } from './confetti.ts';
import { celebrationEmojis } from './content.ts';
import { allRecorded, askToSignIn, type Flow, type Host, type WelcomeState } from './flow.ts';

/** What Wumble calls the person. */
export const firstName = (name: string): string => name.trim().split(' ')[0] || 'Friend';

/** Whether the account still lacks what the rules ask of everybody. People who come through a provider bring neither. */
export const lacksDetails = ({ user }: Pick<WelcomeState, 'user'>): boolean => !user?.birthDate || !user.gender;

function chosenHandle({ handle, user, name }: WelcomeState): string {
  const typed = bareHandle(handle.trim());
  return typed ? `@${typed}` : user?.username || `@${firstName(name).toLowerCase()}`;
}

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

/** Saves everything and celebrates. After a failure it can be called again, and goes on where it stopped. */
export async function submit(flow: Flow, host: Host): Promise<void> {
  if (flow.get().busy) return;
  const { interests, creatorInterests, name } = flow.get();
  flow.set({ step: 'submitting', busy: 'submit', error: null, emojis: celebrationEmojis(interests, creatorInterests) });
  const fail = async ({ error, errorCode }: Failed) => {
    console.error('Wumble registration failed:', error);
    if (errorCode === 'UNAUTHORIZED' && !(await authService.init()).isAuthenticated) askToSignIn(flow, error);
    else flow.set({ busy: null, error });
  };

  await allRecorded();
  const saved = await saveProfile(flow.get());
  if (!saved.success) return fail(saved);
  const { user } = saved;
  // From here on the account exists, and another attempt must not create it again.
  flow.set({ user, owner: user.id, handle: user.username });
  const completed = await authService.updateOnboardingStep('completed');
  if (!completed.success) return fail(completed);

  flow.set({ step: 'celebration', busy: null });
  startConfetti();
  host.onAccountCreated?.(completed.user);
  host.onAddToast?.(`Welcome to Kelumi, ${firstName(name)}!`, 'success');
}

/** Back to where the name stands, and now the handle too: the server may have refused the one that was made of the name. */
export const changeHandle = (flow: Flow): void =>
  flow.set((state) => ({ step: 'name', error: null, asksHandle: true, handle: chosenHandle(state) }));

export function enterKelumi(flow: Flow, host: Host): void {
  flow.set({ user: null, isLeft: true });
  host.onClose();
}
