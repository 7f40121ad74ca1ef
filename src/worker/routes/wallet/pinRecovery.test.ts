/*
 * Exercises both ways to replace a forgotten PIN: the in-app code shown at setup and the one-time
 * code sent by e-mail. The app runs as development because the e-mail route answers 503 elsewhere.
 * The one-time code never appears in a response, so the tests decrypt it from the queued mail job.
 * Several tests send the same request in parallel to show that codes, attempts and rate limits
 * cannot be stretched by overlapping calls.
 */
import { expect, test } from 'vitest';
import { decryptJson } from '../../../server/crypto.ts';
import { mailPayloadSecret } from '../../mail.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { PIN, walletPerson } from '../../testing/wallet.ts';

/**
 * Addresses at the placeholder domain count as having no e-mail address, which one of the cases
 * below depends on.
 */
const app = createTestApp({ ENVIRONMENT: 'development', VITE_PLACEHOLDER_EMAIL_DOMAIN: 'placeholder.test' });
const { api, person, db, env } = app;
const NEW_PIN = '736251';
const newPin = { newPin: NEW_PIN, confirmNewPin: NEW_PIN };

const recover = (user: TestPerson, recoveryCode: string) =>
  api('POST /api/wallet/pin/recovery/use-code', { ...user, body: { recoveryCode, ...newPin } });
const authorize = (user: TestPerson, pin: string) => api('POST /api/wallet/pin/authorize', { ...user, body: { pin } });

test('an in-app code replaces the PIN, code and tokens once, also when sent twice in parallel', async () => {
  const ada = await walletPerson(app, 'ada', 100_000);
  // Lower case and without hyphens, as someone might type it. It must still match the hash of the
  // code as it was displayed.
  const typed = ada.recoveryCode.toLowerCase().replaceAll('-', '');
  // Both requests may pass the comparison, since the code is valid when each reads it. The loser
  // gets the same error code whether it fails there or at the conditional write.
  const responses = await Promise.all([recover(ada, typed), recover(ada, typed)]);
  const won = responses.find((response) => response.status === 200);
  const lost = responses.find((response) => response.status !== 200);
  expect(won?.data).toMatchObject({ recovered: true, newRecoveryCode: expect.stringMatching(/^KELUMI-/) });
  expect(lost?.error?.code).toBe('INVALID_RECOVERY_CODE');
  expect((await authorize(ada, PIN)).status).toBe(401);
  expect((await authorize(ada, NEW_PIN)).status).toBe(200);
  // The body carries only the token from before the recovery. It belongs to an older version, so
  // the route asks for a PIN again.
  const oldToken = { ...ada, body: { walletAuthToken: ada.walletAuthToken } };
  expect((await api('POST /api/wallet/tip', oldToken)).error?.code).toBe('PIN_REQUIRED');
});

test('five wrong in-app codes disable recovery until a PIN change issues a new code', async () => {
  const ben = await walletPerson(app, 'ben');
  for (const left of [4, 3, 2, 1])
    expect((await recover(ben, 'KELUMI')).error?.message).toBe(`Invalid recovery code. ${left} attempt(s) remaining.`);
  // The fifth wrong code sets the lock, so the next request is refused even though its code is
  // right.
  expect((await recover(ben, 'KELUMI')).error?.message).toBe('Too many failed recovery code attempts. Locked for 30 minutes.');
  expect((await recover(ben, ben.recoveryCode)).error).toMatchObject({
    code: 'PIN_LOCKED',
    message: expect.stringContaining('30 minute(s)'),
  });
  // A time far in the past ends the lock. Recovery is still refused, now with a different code,
  // because the count of wrong recovery codes outlives the lock.
  await db.change('UPDATE wallet_pins SET locked_until = 1 WHERE user_id = ?', ben.id);
  expect(await recover(ben, ben.recoveryCode)).toMatchObject({ status: 423, error: { code: 'RECOVERY_EXHAUSTED' } });

  // The PIN itself still works once the lock is over. Changing it resets the recovery count and
  // returns a new code, which is accepted.
  const change = { pin: '918273', confirmPin: '918273', currentPin: PIN };
  const { recoveryCode } = (await api('POST /api/wallet/pin/setup', { ...ben, body: change })).data;
  expect((await recover(ben, recoveryCode)).status).toBe(200);
});

const request = (user: TestPerson) => api('POST /api/wallet/pin/recovery/request', user);
const reset = (user: TestPerson, code: unknown) => api('POST /api/wallet/pin/recovery/reset', { ...user, body: { code, ...newPin } });

/**
 * Takes the newest job, because a user may have asked for more than one code and only the latest
 * challenge is looked up.
 */
async function mailedCode(userId: string): Promise<string> {
  const job = await db.first<{ payload_json: string }>('SELECT payload_json FROM email_jobs WHERE user_id = ? ORDER BY rowid DESC', userId);
  const { otpCode } = await decryptJson<{ otpCode: string }>(JSON.parse(job?.payload_json ?? '').ciphertext, mailPayloadSecret(env));
  return otpCode;
}

test('a one-time code goes to the e-mail address only', async () => {
  // A phone number alone gives 503, since a contact exists but nothing can send to it. A
  // placeholder address or no contact at all gives 400.
  const cases: [Record<string, string | number>, number, string][] = [
    [{ phone_number: '+2348012345678' }, 503, 'RECOVERY_CHANNEL_UNAVAILABLE'],
    [{ email: 'x@placeholder.test', email_verified: 1 }, 400, 'NO_RECOVERY_CHANNEL'],
    [{}, 400, 'NO_RECOVERY_CHANNEL'],
  ];
  for (const [index, [columns, status, code]] of cases.entries())
    expect(await request(await person(`case${index}`, columns))).toMatchObject({ status, error: { code } });

  const cleo = await walletPerson(app, 'cleo');
  // An unverified address must still receive the code.
  await db.change('UPDATE users SET email_verified = 0 WHERE id = ?', cleo.id);
  const sent = await request(cleo);
  expect(sent.data).toMatchObject({ challengeSent: true, channel: 'email', targetMasked: 'c***o@mail.test', expiresInSeconds: 600 });
  const code = await mailedCode(cleo.id);
  // The same six digits can occur by chance inside a timestamp.
  expect(JSON.stringify([sent.data, await db.list('SELECT * FROM email_jobs')])).not.toMatch(new RegExp(`(?<!\\d)${code}(?!\\d)`));

  // The running app reads this same object, so the change applies at once. It has to be set back,
  // because the tests below request codes too.
  env.ENVIRONMENT = 'production';
  expect(await request(cleo)).toMatchObject({ status: 503, error: { code: 'RECOVERY_CHANNEL_UNAVAILABLE' } });
  env.ENVIRONMENT = 'development';
});

test('a one-time code allows five attempts and one use, also under parallel requests', async () => {
  const dan = await walletPerson(app, 'dan');
  expect((await reset(dan, '123456')).error?.code).toBe('NO_ACTIVE_CHALLENGE');
  await request(dan);
  // The guesses run from 10000 to 10019. With five digits they can never equal a six-digit code,
  // so exactly five are reported as wrong and the other 15 find the challenge exhausted.
  const guesses = await Promise.all(Array.from({ length: 20 }, (_, index) => reset(dan, String(10_000 + index))));
  expect(guesses.filter((response) => response.error?.code === 'INVALID_RECOVERY_CODE')).toHaveLength(5);
  expect((await reset(dan, await mailedCode(dan.id))).error?.code).toBe('CHALLENGE_EXHAUSTED');

  // A new request starts a new challenge with its own five attempts.
  await request(dan);
  // The spaces stand for a careless paste and must be ignored.
  const code = ` ${await mailedCode(dan.id)} `;
  // Three requests stay within the five attempts and all carry the right code, so only the single
  // use of the challenge can stop two of them.
  const responses = await Promise.all([reset(dan, code), reset(dan, code), reset(dan, code)]);
  expect(responses.filter((response) => response.status === 200)).toHaveLength(1);
  expect((await authorize(dan, NEW_PIN)).status).toBe(200);
});

test('a user gets three one-time codes in 15 minutes, also under parallel requests', async () => {
  const eve = await walletPerson(app, 'eve');
  const responses = await Promise.all(Array.from({ length: 10 }, () => request(eve)));
  // Sorted because any three of the ten may be the ones that get through.
  expect(responses.map(({ status }) => status).sort()).toEqual([200, 200, 200, ...Array(7).fill(429)]);
});
