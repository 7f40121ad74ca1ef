import { expect, test, vi } from 'vitest';
import { ada, obi, openPage } from '#/services/testing/authPage.ts';
import { refusal } from '#/services/testing/fakePage.ts';
import type { Host } from './flow.ts';

vi.mock('canvas-confetti', () => ({ default: vi.fn() }));

/** The sheet on a fresh page, opened after the start has settled. */
async function openSheet(page: Parameters<typeof openPage>[0] = {}, mode: Host['mode'] = 'default') {
  const opened = await openPage(page);
  await opened.authService.init();
  const flows = await import('./flow.ts');
  const flow = flows.createFlow();
  const host = { mode, onClose: vi.fn(), onAccountCreated: vi.fn(), onAddToast: vi.fn() } satisfies Host;
  flows.open(flow, host);
  const sent = (line: string) => opened.sent.filter(({ method, path }) => `${method} ${path}` === line).map(({ body }) => body);
  return { ...opened, ...flows, ...(await import('./entry.ts')), ...(await import('./finish.ts')), flow, host, sent };
}

const PROFILE = 'PUT /api/auth/profile';
const STEP = 'PUT /api/auth/onboarding';
const REGISTER = 'POST /api/auth/register';
const asObi = { stored: { kelumi_token: 'obi-token' } };
const detailed = { ...obi, birthDate: '1990-01-01', gender: 'male' };
const saves = {
  [PROFILE]: ({ body }: { body: unknown }) => ({ user: { ...detailed, ...(body as object) } }),
  [STEP]: ({ body }: { body: unknown }) => {
    const { step } = body as { step: string };
    return { user: { ...detailed, onboardingStep: step, onboardingStatus: step === 'completed' ? step : 'in_progress' } };
  },
};

test('it begins with whoever is there', async () => {
  const guest = await openSheet();
  expect(guest.flow.get()).toMatchObject({ step: 'register_entry', user: null, error: null });
  expect((await openSheet({}, 'guest_profile')).flow.get().step).toBe('guest_choice');
  const refused = await openSheet({ address: '/?oauth_error=X&oauth_message=Please%20register%20first.' });
  expect(refused.flow.get()).toMatchObject({ step: 'register_entry', error: 'Please register first.' });

  const unfinished = await openSheet(asObi);
  expect(unfinished.flow.get()).toMatchObject({ step: 'mood', name: 'Obi', handle: '@obi', user: { id: obi.id } });
  expect(unfinished.canGoBack(unfinished.flow.get(), unfinished.host)).toBe(false);

  const finished = await openSheet({ stored: { kelumi_token: 'ada-token' } });
  expect(finished.host.onClose).toHaveBeenCalledOnce();
  expect(finished.flow.get().user).toBeNull();
});

test('whoever signs in and is done leaves at once, and nothing is asked or saved again', async () => {
  const { flow, host, signIn, follow, sent } = await openSheet({
    answers: { 'POST /api/auth/login': () => ({ token: 'ada-token', user: ada }) },
  });
  flow.set({ step: 'login', identifier: ' @ada ', loginPassword: 'secret' });
  const done = signIn(flow, host);
  follow(flow, host);
  await done;
  follow(flow, host);
  expect(flow.get()).toMatchObject({ step: 'login', user: null, loginPassword: '' });
  expect(host.onAccountCreated).toHaveBeenCalledOnce();
  expect(host.onAddToast.mock.calls).toEqual([['Welcome back, Ada!', 'success']]);
  expect(host.onClose).toHaveBeenCalledOnce();
  expect([sent('POST /api/auth/login'), sent(STEP)]).toEqual([[{ identifier: '@ada', password: 'secret' }], []]);
});

test.each([
  [{ username: 'ab' }, 'Username must be 3–24 characters and use only letters, numbers, or underscores.'],
  [{ birthDate: '' }, 'Please enter your date of birth.'],
  [{ gender: '' }, 'Please select your gender.'],
  [{ password: 'seven77' }, 'Password must be at least 8 characters.'],
  [{ confirmPassword: 'other' }, 'Passwords do not match.'],
  [{}, null],
] as const)('a sign-up with %o', async (change, fault) => {
  const { filterHandle, findSignUpFault } = await import('./entry.ts');
  const form = { birthDate: '2001-02-03', gender: 'female', password: 'long enough', confirmPassword: 'long enough' } as const;
  expect(findSignUpFault({ ...form, username: filterHandle('@Some.User!'), ...change })).toBe(fault);
});

test('from the form to the celebration; the server hears of every step', async () => {
  const { flow, host, register, advance, submit, sent, enterKelumi, isUnderWay, stored } = await openSheet({
    answers: { ...saves, [REGISTER]: () => ({ token: 'obi-token', user: { ...detailed, bio: 'A legend has arrived' } }) },
  });
  flow.set({ username: 'obi', birthDate: '1990-01-01', gender: 'male', password: 'long enough', confirmPassword: 'long enough' });
  await register(flow);
  expect(flow.get()).toMatchObject({ step: 'mood', name: '', password: '', busy: null });
  flow.set({ mood: 'Sad', name: ' Obi Nwosu ', interests: ['Art'] });
  for (let step = 0; step < 6; step++) advance(flow);
  expect(flow.get().step).toBe('promise');
  await submit(flow, host);
  expect(flow.get()).toMatchObject({ step: 'celebration', handle: '@obi', emojis: ['🎨', '🖌️', '🌈', '🖼️', '✨'] });
  expect(sent(STEP).map((body) => (body as { step: string }).step)).toEqual([
    ...['mood', 'name', 'interests', 'future_direction', 'creator_interests', 'promise', 'completed'],
  ]);
  const answers = { callName: 'Obi', username: '@obi', mood: 'Sad', interests: ['Art'], futureDirection: [], creatorInterests: [] };
  expect(sent(PROFILE)).toEqual([{ ...answers, name: 'Obi Nwosu', bio: 'A art legend has arrived' }]);
  expect(host.onAddToast).toHaveBeenCalledWith('Welcome to Kelumi, Obi!', 'success');
  expect(stored.has('kelumi_pending_native_onboarding_v1')).toBe(false);
  expect(isUnderWay(flow.get())).toBe(true);
  enterKelumi(flow, host);
  expect(isUnderWay(flow.get())).toBe(false);
  expect(host.onClose).toHaveBeenCalledOnce();
});

test('a bio that somebody wrote stays, also when it was written after the sheet opened', async () => {
  const { flow, host, submit, sent, authService } = await openSheet({ ...asObi, answers: saves });
  await authService.updateProfile({ bio: 'I paint buses.' });
  await submit(flow, host);
  expect(sent(PROFILE)[1]).not.toHaveProperty('bio');
});

const newcomer = {
  address: '/?oauth_registration=abc',
  answers: {
    'POST /api/auth/oauth-registration/prepare': () => ({
      registrationHandoffCode: 'code-1',
      providerIdentity: { firstName: 'Obi', lastName: 'Nwosu' },
    }),
    ...saves,
  },
};

test('somebody new from a provider: a refused handle is asked for, and the account is made once', async () => {
  let isTaken = true;
  let isDown = true;
  const { flow, host, submit, changeHandle, sent, lacksDetails } = await openSheet({
    ...newcomer,
    answers: {
      ...newcomer.answers,
      [REGISTER]: () => (isTaken ? refusal(409, 'USERNAME_TAKEN', 'Taken.') : { token: 'obi-token', user: detailed }),
      [STEP]: (request: { body: unknown }) => (isDown ? refusal(500, 'INTERNAL_ERROR', 'Down.') : saves[STEP](request)),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(flow.get()).toMatchObject({ step: 'mood', name: 'Obi Nwosu', owner: 'code-1', user: null });
  expect(lacksDetails(flow.get())).toBe(true);
  await submit(flow, host);
  expect([flow.get().error, sent(REGISTER)]).toEqual([expect.stringContaining('adults aged 18'), []]);

  flow.set({ birthDate: '1990-01-01', gender: 'male' });
  await submit(flow, host);
  expect(flow.get()).toMatchObject({ step: 'submitting', error: 'Taken.' });
  changeHandle(flow);
  expect(flow.get()).toMatchObject({ step: 'name', name: 'Obi Nwosu', asksHandle: true, handle: '@obi' });

  isTaken = false;
  flow.set({ handle: '@obi_n' });
  await submit(flow, host);
  expect(flow.get()).toMatchObject({ step: 'submitting', error: 'Down.', user: { id: obi.id } });
  isDown = false;
  await submit(flow, host);
  expect(flow.get().step).toBe('celebration');
  expect(sent(REGISTER).map((body) => (body as { username: string }).username)).toEqual(['@obi', '@obi_n']);
  expect([sent(REGISTER)[1], sent(PROFILE).length]).toMatchObject([{ providerRegistrationCode: 'code-1', birth_date: '1990-01-01' }, 1]);
});

test('the way back from a provider leads to the ordinary form', async () => {
  const { flow, host, goBack, follow, authService } = await openSheet(newcomer);
  goBack(flow, host);
  follow(flow, host);
  expect(authService.getPendingProviderRegistration()).toBeNull();
  expect(flow.get()).toMatchObject({ step: 'register_entry', name: '' });
});

test('an onboarding ends with the session that it belongs to', async () => {
  const { flow, host, follow, authService } = await openSheet(asObi);
  flow.set({ step: 'interests' });
  follow(flow, host);
  expect(flow.get().step).toBe('interests');
  await authService.logout();
  follow(flow, host);
  expect(flow.get()).toMatchObject({ step: 'register_entry', user: null });
});

test('an onboarding that another tab finished ends here too, and is not reopened by an answer that was waiting', async () => {
  let user = obi;
  const { flow, host, follow, advance, allRecorded, authService, window, sent, isUnderWay } = await openSheet({
    ...asObi,
    answers: { 'GET /api/auth/me': () => ({ authenticated: true, user }) },
  });
  user = { ...obi, onboardingStatus: 'completed' };
  window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_pending_native_onboarding_v1', newValue: null }));
  await expect.poll(() => authService.getAuthState().pendingNativeOnboarding).toBe(false);
  advance(flow);
  await allRecorded();
  follow(flow, host);
  expect([isUnderWay(flow.get()), sent(STEP)]).toEqual([false, []]);
  expect(host.onClose).toHaveBeenCalledOnce();
});

test('a session that has run out by the end leads to the sign-in', async () => {
  let isAlive = true;
  const { flow, host, follow, submit } = await openSheet({
    ...asObi,
    answers: {
      'GET /api/auth/me': () => ({ authenticated: isAlive, user: isAlive ? obi : null }),
      [PROFILE]: () => refusal(401, 'UNAUTHORIZED', 'Who are you?'),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  isAlive = false;
  await submit(flow, host);
  follow(flow, host);
  expect(flow.get()).toMatchObject({ step: 'login', identifier: '@obi', error: 'Who are you?', busy: null });
});
