/*
 * Sends requests to the wallet routes and checks the status, error code, message and stored PIN
 * state that come back. Most tests share one app and database, so each creates its own person and
 * leaves the counters of the others alone. Elapsed time is simulated by rewriting `locked_until`
 * instead of waiting. The parallel tests start their requests together and count how many succeed
 * or are evaluated, because a check that holds for one request at a time can still fail when
 * several overlap.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { createTestApp } from '../../testing/api.ts';
import { PIN, walletPerson } from '../../testing/wallet.ts';

const app = createTestApp();
const { api, person, db } = app;
/**
 * Well formed but different from `PIN`, so it gets past the format check and is really compared.
 * It can also be stored as a new PIN.
 */
const WRONG = '193746';

/** Moves the lock's expiry, as if time had passed. */
const lockEndsIn = (userId: string, ms: number) =>
  db.change('UPDATE wallet_pins SET locked_until = ? WHERE user_id = ?', Date.now() + ms, userId);

test('wallet routes check the secret, then the user, then the path', async () => {
  const { token } = await person('frame');
  const bare = createTestApp({ JWT_SECRET: '' });
  const developer = createTestApp({ ENVIRONMENT: 'development', DEVELOPMENT_USER_ID: 'usr_dev' });
  // The path does not exist, yet the answer is the configuration error, so the secret is checked
  // before the route is looked up.
  expect((await bare.api('GET /api/wallet/nowhere')).error?.code).toBe('SERVER_CONFIGURATION_ERROR');
  // With a secret but no token the same path gives 401 instead of 404, so a signed-out caller
  // cannot find out which paths exist.
  expect((await api('GET /api/wallet/nowhere')).error).toEqual({
    code: 'UNAUTHORIZED',
    message: 'Authentication required to access wallet endpoints.',
  });
  // In development a configured user id replaces the token. The next request leaves that id out
  // and gets 401, so the environment name alone signs nobody in.
  expect((await developer.api('GET /api/wallet/dva/')).data).toMatchObject({ userId: 'usr_dev', hasAssignedAccount: false });
  expect((await createTestApp({ ENVIRONMENT: 'development' }).api('GET /api/wallet/dva')).status).toBe(401);
  // Only a signed-in request gets as far as the 404, whose message repeats the method and the path
  // with its trailing slash.
  const missing = (await api('GET /api/wallet/me/', { token })).error;
  expect(missing).toEqual({ code: 'NOT_FOUND', message: 'Route not found: GET /api/wallet/me/' });
  expect((await api('POST /api/wallet/withdraw', { token })).error?.code).toBe('PAYOUTS_UNAVAILABLE');
});

describe('the PIN', () => {
  test('can be set once without a PIN, and changed only with the current one', async () => {
    const ada = await person('ada');
    const setup = (body: unknown) => api('POST /api/wallet/pin/setup/', { ...ada, body });
    expect((await api('GET /api/wallet/pin/status', ada)).data).toMatchObject({ hasPin: false, hasRecoveryCode: false, authVersion: 1 });

    // In order: cut-off JSON, a body that is not an object, a missing confirmation, text compared
    // with a number, and two equal numbers. The fourth fails the strict comparison before the
    // format is looked at. The fifth passes the comparison and fails the format check, because a
    // PIN must be text.
    const rejected: [unknown, number, string][] = [
      [`{"pin":"${PIN}"`, 400, 'BAD_REQUEST'],
      ['null', 400, 'BAD_REQUEST'],
      [{ pin: PIN }, 400, 'INVALID_INPUT'],
      [{ pin: PIN, confirmPin: Number(PIN) }, 400, 'PIN_MISMATCH'],
      [{ pin: Number(PIN), confirmPin: Number(PIN) }, 400, 'INVALID_PIN_FORMAT'],
    ];
    for (const [body, status, code] of rejected) expect(await setup(body)).toMatchObject({ status, error: { code } });

    const first = (await setup({ pin: PIN, confirmPin: PIN })).data;
    expect(first).toMatchObject({ configured: true, expiresInSeconds: 900 });
    const next = { pin: WRONG, confirmPin: WRONG };
    expect((await setup(next)).error?.code).toBe('CURRENT_PIN_REQUIRED');
    expect((await setup({ ...next, currentPin: '555666' })).error).toMatchObject({
      code: 'INVALID_CURRENT_PIN',
      message: 'Current PIN is incorrect.',
    });
    // Two changes were refused but only one failure is counted: the request without a current PIN
    // is turned away before any PIN is checked.
    expect((await api('GET /api/wallet/pin/status', ada)).data).toMatchObject({ hasPin: true, failedAttempts: 1, authVersion: 1 });
    expect((await setup({ ...next, currentPin: PIN })).status).toBe(200);
    // A successful change clears the failure count and raises the version from 1 to 2.
    expect((await api('GET /api/wallet/pin/status', ada)).data).toMatchObject({ failedAttempts: 0, authVersion: 2 });
  });

  test('is stored by only one of several parallel requests, whose recovery code then works', async () => {
    const fay = await person('fay');
    // Returns the submitted PIN with the outcome, because the next round needs the winner's PIN as
    // its current one.
    const setup = async (pin: string, currentPin?: string) => {
      const response = await api('POST /api/wallet/pin/setup', { ...fay, body: { pin, confirmPin: pin, currentPin } });
      return { pin, code: response.error?.code ?? 'stored', recoveryCode: response.data?.recoveryCode };
    };
    // Both lists are sorted because either request may win. Exactly one must be stored and the
    // other must fail with the given code.
    const winner = (responses: Awaited<ReturnType<typeof setup>>[], errorCode: string) => {
      expect(responses.map(({ code }) => code).sort()).toEqual([errorCode, 'stored'].sort());
      return responses.find(({ code }) => code === 'stored');
    };
    // The loser gets the same code whether it finds the winner's record early or loses at the
    // final write. In the second round both send the right current PIN, and the loser is told it
    // is wrong because the winner has replaced it by then.
    const first = winner(await Promise.all([setup(PIN), setup(WRONG)]), 'CURRENT_PIN_REQUIRED');
    const second = winner(await Promise.all([setup('918273', first?.pin), setup('736251', first?.pin)]), 'INVALID_CURRENT_PIN');
    // This fails if the losing request overwrote the winner's recovery code hash.
    const body = { recoveryCode: second?.recoveryCode, newPin: PIN, confirmNewPin: PIN };
    expect((await api('POST /api/wallet/pin/recovery/use-code', { ...fay, body })).status).toBe(200);
  });

  test('locks on the fifth failure, relocks on the next one, and is cleared by the right PIN', async () => {
    // The time left on the lock is checked to the second.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
    // Runs even when an assertion fails. Otherwise later tests would see a frozen clock.
    onTestFinished(() => clock.mockRestore());
    const ben = await walletPerson(app, 'ben');
    const authorize = (pin: unknown) => api('POST /api/wallet/pin/authorize', { ...ben, body: { pin } });
    // The fifth failure below still answers 401, since that guess was evaluated. Requests after it
    // get 423, even with the right PIN.
    for (const left of [4, 3, 2, 1]) expect((await authorize(WRONG)).error?.message).toBe(`Incorrect PIN. ${left} attempt(s) remaining.`);
    const locking = { code: 'INVALID_PIN', message: 'Too many failed attempts. Wallet PIN locked for 15 minutes.' };
    expect((await authorize(WRONG)).error).toEqual(locking);
    const locked = 'Wallet PIN is temporarily locked due to multiple failed attempts. Try again in';
    expect(await authorize(PIN)).toMatchObject({ status: 423, error: { code: 'PIN_LOCKED', message: `${locked} 15 minute(s).` } });
    // Both displays round up: 60.9 seconds becomes 61 in the status and 2 minutes in the message.
    await lockEndsIn(ben.id, 60_900);
    expect((await authorize(PIN)).error?.message).toBe(`${locked} 2 minute(s).`);
    expect((await api('GET /api/wallet/pin/status', ben)).data).toMatchObject({ isLocked: true, remainingLockSeconds: 61 });

    // The end of a lock does not clear the count, which stays at 5, so a single further wrong PIN
    // locks again at once.
    await lockEndsIn(ben.id, -1);
    expect((await api('GET /api/wallet/pin/status', ben)).data).toMatchObject({
      isLocked: false,
      remainingLockSeconds: 0,
      failedAttempts: 5,
    });
    expect((await authorize(WRONG)).error).toEqual(locking);
    await lockEndsIn(ben.id, -1);
    expect((await authorize(PIN)).data).toMatchObject({ authorized: true, expiresInSeconds: 900 });
    // The right PIN has reset the count, so this failure is the first of a new series and leaves 4
    // attempts.
    expect((await authorize(WRONG)).error?.message).toContain('4 attempt(s)');
    expect((await api('POST /api/wallet/pin/verify', { ...ben, body: { pin: PIN } })).data.verified).toBe(true);
  });

  test('evaluates at most five of many parallel guesses', async () => {
    const eve = await walletPerson(app, 'eve', 100_000);
    // Spreads the guesses over four routes by index, 15 on each. They must share one counter: with
    // a counter per route, up to 20 guesses would be evaluated.
    const guess = (pin: string, route: number) =>
      [
        () => api('POST /api/wallet/pin/authorize', { ...eve, body: { pin } }),
        () => api('POST /api/wallet/pin/verify', { ...eve, body: { pin } }),
        () => api('POST /api/wallet/tip', { ...eve, body: { pin, amountNaira: 1, creatorId: 'x' } }),
        () => api('POST /api/wallet/pin/setup', { ...eve, body: { pin: '777888', confirmPin: '777888', currentPin: pin } }),
      ][route % 4]?.();
    const guesses = Array.from({ length: 60 }, (_, index) => guess(String(300_000 + index), index));
    const responses = await Promise.all([...guesses, guess(PIN, 0)]);
    // Anything other than PIN_LOCKED counts as evaluated, so an unexpected error also breaks the
    // total of five.
    const evaluated = responses.filter((response) => response?.error?.code !== 'PIN_LOCKED');
    expect(evaluated).toHaveLength(5);
    // The right PIN was sent last and is refused like the rest, so the response does not reveal
    // that it was right.
    expect(responses.at(-1)?.status).toBe(423);
    expect((await api('GET /api/wallet/pin/status', eve)).data).toMatchObject({ isLocked: true, failedAttempts: 5 });
  });
});
