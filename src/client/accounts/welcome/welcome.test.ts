/*
 * Drives the onboarding flow without rendering its screens: tests set fields on the flow, call its
 * actions, then compare its state with the requests a fake server received. Most tests start from
 * openSheet, which initialises auth before opening the flow, because the first step depends on the
 * auth state. Tests call syncWithAuth by hand to let the flow react to auth, often right after an
 * action, so the expected step and error must also survive that call. Handlers that read a local
 * variable let a test change the server's answers between two actions.
 */
import { expect, test, vi } from 'vitest';
import { ada, obi, openPage } from '#/services/testing/authPage.ts';
import { errorResponse } from '#/services/testing/fakePage.ts';
import type { Host } from './flow.ts';

vi.mock('canvas-confetti', () => ({ default: vi.fn() }));
/**
 * Vitest moves vi.mock calls above the imports and ordinary constants, so the mock has to be
 * created in vi.hoisted for the factory below to reach it.
 */
const notify = vi.hoisted(() => vi.fn());
vi.mock('#/services/lib/notify.ts', () => ({ notify }));

/** Opens the flow on a fresh page, after auth has initialised. */
async function openSheet(page: Parameters<typeof openPage>[0] = {}, mode: Host['mode'] = 'default') {
  const opened = await openPage(page);
  await opened.authService.init();
  const flows = await import('./flow.ts');
  const flow = flows.createFlow();
  const host = { mode, onClose: vi.fn() } satisfies Host;
  // The whole file shares this mock, so calls left by earlier tests or by auth starting up are
  // dropped. A test then counts only what happens from the opening on.
  notify.mockClear();
  flows.open(flow, host);
  // Gives the bodies sent to one route, in order. An empty array therefore shows that no such
  // request was made.
  const sent = (line: string) => opened.sent.filter(({ method, path }) => `${method} ${path}` === line).map(({ body }) => body);
  return { ...opened, ...flows, ...(await import('./entry.ts')), ...(await import('./finish.ts')), flow, host, sent };
}

const PROFILE = 'PUT /api/auth/profile';
const STEP = 'PUT /api/auth/onboarding';
const REGISTER = 'POST /api/auth/register';
const asObi = { stored: { kelumi_token: 'obi-token' } };
const detailed = { ...obi, birthDate: '1990-01-01', gender: 'male' };
/**
 * These answers lay the saved data over Obi's account, so the flow gets back what it sent. Saving
 * the step 'mood' yields the status 'in_progress'; only the step 'completed' yields 'completed'.
 */
const saves = {
  [PROFILE]: ({ body }: { body: unknown }) => ({ user: { ...detailed, ...(body as object) } }),
  [STEP]: ({ body }: { body: unknown }) => {
    const { step } = body as { step: string };
    return { user: { ...detailed, onboardingStep: step, onboardingStatus: step === 'completed' ? step : 'in_progress' } };
  },
};

test('the first step depends on the auth state', async () => {
  const guest = await openSheet();
  expect(guest.flow.get()).toMatchObject({ step: 'register_entry', user: null, error: null });
  expect((await openSheet({}, 'guest_profile')).flow.get().step).toBe('guest_choice');
  const refused = await openSheet({ url: '/?oauth_error=ACCOUNT_NOT_FOUND' });
  expect(refused.flow.get()).toMatchObject({ step: 'register_entry', error: expect.stringContaining('Please register first.') });

  // A stored session with unfinished onboarding resumes at the questions, prefilled from the
  // account, and offers no way back to registration.
  const unfinished = await openSheet(asObi);
  expect(unfinished.flow.get()).toMatchObject({ step: 'mood', name: 'Obi', handle: 'obi', user: { id: obi.id } });
  expect(unfinished.canGoBack(unfinished.flow.get(), unfinished.host)).toBe(false);

  // For a user who is already onboarded, opening the flow closes the host and leaves the flow
  // without a user.
  const finished = await openSheet({ stored: { kelumi_token: 'ada-token' } });
  expect(finished.host.onClose).toHaveBeenCalledOnce();
  expect(finished.flow.get().user).toBeNull();
});

test('an onboarded user who signs in leaves at once, without onboarding again', async () => {
  const { flow, host, signIn, syncWithAuth, sent } = await openSheet({
    handlers: { 'POST /api/auth/login': () => ({ token: 'ada-token', user: ada }) },
  });
  flow.set({ step: 'login', identifier: ' @ada ', loginPassword: 'secret' });
  // Not awaited yet, so the first sync runs while the sign-in is pending and the second one after
  // it. The host must still be closed just once.
  const done = signIn(flow, host);
  syncWithAuth(flow, host);
  await done;
  syncWithAuth(flow, host);
  expect(flow.get()).toMatchObject({ step: 'login', user: null, loginPassword: '' });
  expect(notify.mock.calls).toEqual([['Welcome back, Ada!', 'success']]);
  expect(host.onClose).toHaveBeenCalledOnce();
  expect([sent('POST /api/auth/login'), sent(STEP)]).toEqual([[{ identifier: '@ada', password: 'secret' }], []]);
});

// Each row but the last changes one field of a valid form. 'seven77' has seven characters, one too
// few, and also differs from confirmPassword, so the length has to be checked before the match.
test.each([
  [{ username: 'ab' }, 'Username must be 3–24 characters and use only letters, numbers, or underscores.'],
  [{ birthDate: '' }, 'Please enter your date of birth.'],
  [{ gender: '' }, 'Please select your gender.'],
  [{ password: 'seven77' }, 'Password must be at least 8 characters.'],
  [{ confirmPassword: 'other' }, 'Passwords do not match.'],
  [{}, null],
] as const)('validates a sign-up with %o', async (change, error) => {
  const { validateSignUp } = await import('./entry.ts');
  const form = { birthDate: '2001-02-03', gender: 'female', password: 'long enough', confirmPassword: 'long enough' } as const;
  expect(validateSignUp({ ...form, username: 'some_user', ...change })).toBe(error);
});

test('a sign-up runs from the form to the celebration and saves every step', async () => {
  const { flow, host, register, advance, submit, sent, enterKelumi, isInProgress, stored } = await openSheet({
    handlers: { ...saves, [REGISTER]: () => ({ token: 'obi-token', user: { ...detailed, bio: 'A legend has arrived' } }) },
  });
  flow.set({ username: 'obi', birthDate: '1990-01-01', gender: 'male', password: 'long enough', confirmPassword: 'long enough' });
  await register(flow);
  expect(flow.get()).toMatchObject({ step: 'mood', name: '', password: '', busy: null });
  // Only three questions get an answer. The name is trimmed to 'Obi Nwosu' and its first word
  // becomes the callName 'Obi', while the unanswered lists are sent as empty arrays.
  flow.set({ mood: 'Sad', name: ' Obi Nwosu ', interests: ['Art'] });
  for (let step = 0; step < 6; step++) advance(flow);
  expect(flow.get().step).toBe('promise');
  await submit(flow);
  expect(flow.get()).toMatchObject({ step: 'celebration', handle: 'obi', emojis: ['🎨', '🖌️', '🌈', '🖼️', '✨'] });
  const steps = sent(STEP).map((body) => (body as { step: string }).step);
  // The order matters: 'completed' comes last, after each question's own step has been saved.
  expect(steps).toEqual(['mood', 'name', 'interests', 'future_direction', 'creator_interests', 'promise', 'completed']);
  const answers = { callName: 'Obi', username: 'obi', mood: 'Sad', interests: ['Art'], futureDirection: [], creatorInterests: [] };
  // The bio that came with the new account is replaced by one that mentions the chosen interest.
  expect(sent(PROFILE)).toEqual([{ ...answers, name: 'Obi Nwosu', bio: 'A art legend has arrived' }]);
  expect(notify).toHaveBeenCalledWith('Welcome to Kelumi, Obi!', 'success');
  expect(stored.has('kelumi_pending_native_onboarding_v1')).toBe(false);
  // Saving everything does not end the flow. It stays in progress during the celebration until
  // enterKelumi closes the host.
  expect(isInProgress(flow.get())).toBe(true);
  enterKelumi(flow, host);
  expect(isInProgress(flow.get())).toBe(false);
  expect(host.onClose).toHaveBeenCalledOnce();
});

test('keeps a bio that the user wrote, even after the sheet opened', async () => {
  const { flow, submit, sent, authService } = await openSheet({ ...asObi, handlers: saves });
  // The bio changes after the flow has opened, so submit must look at the current account and not
  // at what it knew on opening.
  await authService.updateProfile({ bio: 'I paint buses.' });
  await submit(flow);
  // Index 0 is the direct profile update above; index 1 is the save made by submit, which has to
  // leave the bio out.
  expect(sent(PROFILE)[1]).not.toHaveProperty('bio');
});

/**
 * A return from a provider without an account yet. The nonce 'n' in the URL is also in the stored
 * list, and the prepare request answers with the code and name that the flow starts from.
 */
const newcomer = {
  url: '/?oauth_registration=abc&oauth_nonce=n',
  stored: { kelumi_provider_nonces: '["n"]' },
  handlers: {
    'POST /api/auth/oauth-registration/prepare': () => ({
      registrationHandoffCode: 'code-1',
      providerIdentity: { firstName: 'Obi', lastName: 'Nwosu' },
    }),
    ...saves,
  },
};

test('a provider sign-up asks for another handle when it is taken, and creates the account only once', async () => {
  // The handlers read both switches on each request, so flipping one changes the server between
  // two submits.
  let isTaken = true;
  let isDown = true;
  const { flow, submit, changeHandle, sent, lacksDetails } = await openSheet({
    ...newcomer,
    handlers: {
      ...newcomer.handlers,
      [REGISTER]: () => (isTaken ? errorResponse(409, 'USERNAME_TAKEN', 'Taken.') : { token: 'obi-token', user: detailed }),
      [STEP]: (request: { body: unknown }) => (isDown ? errorResponse(500, 'INTERNAL_ERROR', 'Down.') : saves[STEP](request)),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(flow.get()).toMatchObject({ step: 'mood', name: 'Obi Nwosu', owner: 'code-1', user: null });
  expect(lacksDetails(flow.get())).toBe(true);
  // With no birth date or gender, submit stops before sending anything; the error is set and the
  // list of register requests stays empty.
  await submit(flow);
  expect([flow.get().error, sent(REGISTER)]).toEqual([expect.stringContaining('adults aged 18'), []]);

  flow.set({ birthDate: '1990-01-01', gender: 'male' });
  await submit(flow);
  expect(flow.get()).toMatchObject({ step: 'submitting', error: 'Taken.' });
  // Returns to the name step with the name kept and the refused handle emptied, ready for a new
  // one.
  changeHandle(flow);
  expect(flow.get()).toMatchObject({ step: 'name', name: 'Obi Nwosu', showsHandleField: true, handle: '' });

  isTaken = false;
  flow.set({ handle: 'obi_n' });
  // The account is created this time, but saving the step fails. The flow keeps the new user, and
  // the next submit relies on that to skip registration.
  await submit(flow);
  expect(flow.get()).toMatchObject({ step: 'submitting', error: 'Down.', user: { id: obi.id } });
  isDown = false;
  await submit(flow);
  expect(flow.get().step).toBe('celebration');
  // Three submits reached the server but only two registered: the first without a username, the
  // second with 'obi_n'. The last one only finished the saving.
  expect(sent(REGISTER).map((body) => (body as { username: string }).username)).toEqual([undefined, 'obi_n']);
  expect([sent(REGISTER)[1], sent(PROFILE).length]).toMatchObject([{ providerRegistrationCode: 'code-1', birth_date: '1990-01-01' }, 1]);
});

test('going back from a provider sign-up shows the password form', async () => {
  const { flow, host, goBack, syncWithAuth, authService } = await openSheet(newcomer);
  // Going back must also discard the pending registration in auth, or the sync that follows could
  // bring the provider sign-up back.
  goBack(flow, host);
  syncWithAuth(flow, host);
  expect(authService.getPendingProviderRegistration()).toBeNull();
  expect(flow.get()).toMatchObject({ step: 'register_entry', name: '' });
});

// The registration can expire at two points: when signing in with a password, or when creating the
// account at the end. Both must clear the owner and keep the server's message through the next
// sync.
test.each([
  ['the password', 'POST /api/auth/login', { step: 'own_password', identifier: '@obi', loginPassword: 'secret' }, 'signIn'],
  ['the last step', REGISTER, { step: 'promise', birthDate: '1990-01-01', gender: 'male' }, 'submit'],
] as const)('a provider sign-up that has expired by %s leads back to the choice of a provider', async (_, line, state, action) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const error = 'Please choose the provider again.';
  const handlers = { ...newcomer.handlers, [line]: () => errorResponse(401, 'INVALID_OAUTH_REGISTRATION', error) };
  const { flow, host, syncWithAuth, ...actions } = await openSheet({ ...newcomer, handlers });
  flow.set(state);
  await actions[action](flow, host);
  syncWithAuth(flow, host);
  expect(flow.get()).toMatchObject({ step: 'register_entry', error, owner: '' });
});

test('signing out ends the onboarding', async () => {
  const { flow, host, syncWithAuth, authService } = await openSheet(asObi);
  // A sync with the same user must leave the current step alone; only the sign-out below resets
  // the flow.
  flow.set({ step: 'interests' });
  syncWithAuth(flow, host);
  expect(flow.get().step).toBe('interests');
  await authService.logout();
  syncWithAuth(flow, host);
  expect(flow.get()).toMatchObject({ step: 'register_entry', user: null });
});

test('onboarding finished in another tab ends here too, and a queued progress update does not reopen it', async () => {
  let user = obi;
  const { flow, host, syncWithAuth, advance, progressSaved, authService, window, sent, isInProgress } = await openSheet({
    ...asObi,
    handlers: { 'GET /api/auth/me': () => ({ authenticated: true, user }) },
  });
  // Imitates the other tab: the server now reports the account as completed, and a storage event
  // announces that the pending key was removed.
  user = { ...obi, onboardingStatus: 'completed' };
  window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_pending_native_onboarding_v1', newValue: null }));
  // Auth handles the event asynchronously, so the test waits for the flag to clear before it
  // advances. Otherwise the progress update could be sent legitimately.
  await expect.poll(() => authService.getAuthState().pendingNativeOnboarding).toBe(false);
  advance(flow);
  await progressSaved();
  syncWithAuth(flow, host);
  expect([isInProgress(flow.get()), sent(STEP)]).toEqual([false, []]);
  expect(host.onClose).toHaveBeenCalledOnce();
});

test('a session that expired before submitting leads to the sign-in step', async () => {
  let isAlive = true;
  const { flow, host, syncWithAuth, submit } = await openSheet({
    ...asObi,
    handlers: {
      'GET /api/auth/me': () => ({ authenticated: isAlive, user: isAlive ? obi : null }),
      [PROFILE]: () => errorResponse(401, 'UNAUTHORIZED', 'Who are you?'),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  isAlive = false;
  await submit(flow);
  syncWithAuth(flow, host);
  const error = 'Your session has ended. Please sign in again.';
  expect(flow.get()).toMatchObject({ step: 'login', identifier: '@obi', error, busy: null });
});

// The field is found from the message text alone, so rewording a message can break its mapping. A
// general failure belongs to no field and gives undefined.
test.each([
  ['The handle @amara is already taken on Kelumi.', 'username'],
  ['Kelumi accounts are for people aged 18 and above. Please enter a valid date of birth.', 'birthDate'],
  ['Please select your gender.', 'gender'],
  ['Password must be at least 8 characters.', 'password'],
  ['Passwords do not match.', 'confirmPassword'],
  ["We couldn't create your Kelumi account.", undefined],
])('the sign-up error "%s" marks the field %s', async (error, field) => {
  const { fieldOfError } = await openSheet();
  expect(fieldOfError(error)).toBe(field);
});
