/*
 * Tests the e-mailed six-digit codes for verifying an address and for resetting a password, mostly
 * by calling the API and then reading the code from the queued mail. The app, its database and the
 * mail queue are shared by the whole file, so the tests use their own usernames and addresses to
 * stay apart. Time limits are tested by moving stored timestamps back instead of waiting. Many
 * tests send requests in parallel, because the limits and the single use of a code must hold under
 * races too.
 */
import { describe, expect, test, vi } from 'vitest';
import type { EmailQueueMessage } from '../../../server/bindings.ts';
import { decryptJson } from '../../../server/crypto.ts';
import type { CodeMailPayload } from '../../../server/mailCore.ts';
import { hashPassword } from '../../passwords.ts';
import { createTestApp } from '../../testing/api.ts';

/**
 * Grows through the whole file and is not emptied between tests. Tests filter it by address or
 * compare its length with an earlier one.
 */
const queue: EmailQueueMessage[] = [];
/**
 * Just records the message, which holds the id of an e-mail job; the code itself sits encrypted in
 * that job's database row.
 */
const EMAIL_QUEUE = { send: async (message: EmailQueueMessage) => void queue.push(message) };
const { api, db, person } = createTestApp({
  EMAIL_QUEUE,
  MAIL_PAYLOAD_SECRET: 'mail secret',
  CODE_HASH_PREFIX: 'another prefix',
  RESET_TARGET_HASH_PREFIX: 'another prefix',
  VITE_PLACEHOLDER_EMAIL_DOMAIN: 'phone.kelumi.test',
});

/**
 * Keeps the order of sending, so index 0 is the oldest mail and -1 the newest. The address must
 * match exactly, in the spelling that the app queued.
 */
const mailsTo = (address: string) => queue.filter((message) => message.recipientEmail === address);

/** Decrypts the code from the newest e-mail queued for the address, or from the one at this index. */
async function mailedCode(address: string, index = -1): Promise<string> {
  const job = await db.getEmailJobById(mailsTo(address).at(index)?.emailJobId ?? '');
  const { ciphertext } = JSON.parse(job?.payload_json ?? '{}');
  const payload = await decryptJson<CodeMailPayload>(ciphertext, 'mail secret');
  expect(payload.target).toBe(address);
  // The stored job must not show the code in plain text beside the ciphertext.
  expect(job?.payload_json).not.toContain(payload.otpCode);
  return payload.otpCode;
}

/**
 * Differs from the real code whatever that is: "111111" gives "222222", and any other code gives
 * "111111".
 */
const wrong = (code: string) => (code === '111111' ? '222222' : '111111');
/** Backdates the table's rows, as if time had passed. */
const backdate = (table: string, ms: number) => db.change(`UPDATE ${table} SET created_at = created_at - ?`, ms);

describe('e-mail verification codes', () => {
  // Without a target the code goes to the address that the account already has.
  const send = (token: string, target?: string) => api('POST /api/auth/otp/send', { token, body: { channel: 'email', target } });
  // The client is whom guesses are counted against. By default each session is its own client; a
  // separate name lets a test guess from elsewhere with the same session.
  const verify = (token: string, code: string, client = token) =>
    api('POST /api/auth/otp/verify', { token, client, body: { channel: 'email', code } });

  test('each mailed code verifies the address once', async () => {
    const { token } = await person('ada', { email: 'old@mail.test', email_verified: 1 });
    const { data } = await send(token, 'Ada@Mail.test');
    // Asking for a code for a new address already replaces the old one on the account, and the
    // verified mark is lost until the code is entered.
    expect(data).toMatchObject({ sent: true, target: 'ada@mail.test', user: { email: 'ada@mail.test', emailVerified: false } });
    const first = await mailedCode('ada@mail.test');
    expect((await send(token)).error?.code).toBe('OTP_TOO_SOON');
    // 61 seconds, just past the minimum gap of one minute between two codes.
    await backdate('user_otp_verifications', 61_000);
    await send(token);
    // The first code still works after a second one was sent, and spaces around it are ignored.
    expect((await verify(token, ` ${first} `)).data.user).toMatchObject({ emailVerified: true, onboardingStage: 'verified' });
    expect((await verify(token, first)).error?.code).toBe('INVALID_OTP');
    // The second code is still unused, so it is accepted although the address is verified by now.
    expect((await verify(token, await mailedCode('ada@mail.test'))).status).toBe(200);
    // Five digits fail the format check, which gives 422 and not the answer for a wrong code.
    expect((await verify(token, '12345')).status).toBe(422);
  });

  test("fifty parallel guesses use up one client's five attempts, and nobody else's", async () => {
    const { id, token } = await person('hammered', { email: 'hammered@mail.test' });
    await send(token);
    const code = await mailedCode('hammered@mail.test');
    const guesses = Array.from({ length: 50 }, () => verify(token, wrong(code), 'thief'));
    // The right code goes last, from the client that has already spent its attempts, and must fail
    // as well.
    const responses = await Promise.all([...guesses, verify(token, code, 'thief')]);
    expect(responses.filter((response) => response.status === 400)).toHaveLength(20);
    // 20 + 31 makes 51, the number of requests, so none succeeded. The client may be wrong 20
    // times before it gets 429.
    expect(responses.filter((response) => response.status === 429)).toHaveLength(31);
    // Just five of the guesses counted against the code, and it is still unconsumed, so another
    // client can use it on the next line.
    expect(await db.getLatestOtpVerification(id, 'email')).toMatchObject({ consumed: 0, attempt_count: 5 });
    expect((await verify(token, code, 'owner')).status).toBe(200);
  });

  test('fifty parallel requests with the right code succeed once', async () => {
    const { token } = await person('eager', { email: 'eager@mail.test' });
    await send(token);
    const code = await mailedCode('eager@mail.test');
    const responses = await Promise.all(Array.from({ length: 50 }, () => verify(token, code)));
    // Checking a code and consuming it must be one atomic step; otherwise several of these
    // requests could see it unused.
    expect(responses.filter((response) => response.status === 200)).toHaveLength(1);
  });

  test('an address gets one code a minute and three in 15 minutes, also under parallel requests', async () => {
    const { token } = await person('burst', { email: 'burst@mail.test' });
    const responses = await Promise.all(Array.from({ length: 20 }, () => send(token)));
    // The one-minute gap must hold even when no request can see another's finished row beforehand.
    expect(responses.filter((response) => response.status === 200)).toHaveLength(1);
    for (let more = 0; more < 2; more++) {
      await backdate('user_otp_verifications', 61_000);
      expect((await send(token)).status).toBe(200);
    }
    await backdate('user_otp_verifications', 61_000);
    // After three shifts of 61 seconds the first code is 183 seconds old. The one-minute gap is
    // over, but three codes lie within 15 minutes, so the longer limit refuses this one.
    expect((await send(token)).error?.code).toBe('OTP_RATE_LIMITED');
    expect(mailsTo('burst@mail.test')).toHaveLength(3);
    // The limit of three belongs to the address, so the same account can still ask for a code to
    // another one.
    expect((await send(token, 'burst2@mail.test')).status).toBe(200);
  });

  test.each([
    ['one mailbox, whoever asks', (n: number) => [`flooder_${n}`, `V.ictim+${n}@gma${'\u00ad'.repeat(n)}il.com.`]],
    ['one account, whatever the addresses', (n: number) => ['spammer', `stranger_${n}@mail.test`]],
  ])('at most six codes in 15 minutes for %s', async (_, request) => {
    const tokens = new Map<string, string>();
    // The queue already holds mail from earlier tests, so just the growth is compared.
    const before = queue.length;
    const requests = Array.from({ length: 25 }, (_, n) => request(n) as [string, string]);
    // The first case needs 25 accounts and the second one, since its name repeats. They are
    // created one by one before the parallel requests start.
    for (const [name] of requests) if (!tokens.has(name)) tokens.set(name, (await person(name)).token);
    const responses = await Promise.all(requests.map(([name, address]) => send(tokens.get(name) ?? '', address)));
    // In the first case the dot, the plus tag, the soft hyphens and the trailing dot must all
    // reduce to one mailbox; otherwise 25 spellings would each have a limit of their own. Six sent
    // and 19 refused make 25.
    expect(responses.filter(({ status }) => status === 200)).toHaveLength(6);
    expect(responses.filter(({ error }) => error?.code === 'OTP_RATE_LIMITED')).toHaveLength(19);
    expect(queue.length - before).toBe(6);
  });

  test('an address that another user has verified cannot be claimed, even with an earlier code', async () => {
    const { token } = await person('early');
    await send(token, 'wanted@mail.test');
    // Moves the account to another address while its code for the first one is still pending.
    await api('POST /api/auth/contact', { token, body: { email: 'early@mail.test' } });
    await person('late', { email: 'wanted@mail.test', email_verified: 1 });
    expect((await send(token, 'wanted@mail.test')).error?.code).toBe('EMAIL_TAKEN');
    // Ownership is checked again when the code is entered, because the address can be verified by
    // someone else after the code was sent.
    expect((await verify(token, await mailedCode('wanted@mail.test'))).error?.code).toBe('EMAIL_TAKEN');
  });

  test.each([
    [422, 'VALIDATION_FAILED', { channel: 'email' }],
    [422, 'VALIDATION_FAILED', { target: 'me@phone.kelumi.test' }],
    [422, 'VALIDATION_FAILED', { channel: 'phone' }],
    [422, 'VALIDATION_FAILED', { channel: 'phone', target: '0803' }],
    [409, 'PHONE_TAKEN', { channel: 'phone', target: '+2348035550101' }],
    [503, 'PHONE_OTP_UNAVAILABLE', { channel: 'phone', target: '+2348035550102' }],
  ])('returns %i %s when a code is requested with %o', async (status, code, body) => {
    // Just the 409 case needs someone who holds the number. The number of the 503 case is valid
    // and free, so it gets past both checks.
    if (status === 409) await person('phone_holder', { phone_number: '+2348035550101' });
    // Each case needs a fresh username. The slice drops the leading "0." and keeps up to ten
    // characters.
    const { token } = await person(`p${Math.random().toString(36).slice(2, 12)}`);
    const response = await api('POST /api/auth/otp/send', { token, body });
    expect([response.status, response.error?.code]).toEqual([status, code]);
  });
});

describe('password reset', () => {
  // Sent without a session, as by someone who has forgotten the password. The type is unknown so
  // that null can be sent as well.
  const request = (email: unknown) => api('POST /api/auth/password-reset/request', { body: { email } });
  // The client defaults to the address, which keeps the guess counts of different tests apart.
  const confirm = (email: string, code: string, newPassword = 'new secret', client = email) =>
    api('POST /api/auth/password-reset/confirm', { client, body: { email, code, newPassword } });
  const guess = (email: string, code: string, client: string) => confirm(email, code, 'new secret', client);
  // Resets are mailed to verified addresses only, hence the default of 1; a test passes 0 to see
  // that no mail is sent.
  const owner = async (username: string, email_verified = 1) =>
    person(username, { email: `${username}@mail.test`, email_verified, password_hash: await hashPassword('old secret') });

  test('the e-mailed code sets a new password once and revokes all sessions', async () => {
    const { token } = await owner('forgetful');
    const { data } = await request(' Forgetful@mail.test');
    const code = await mailedCode('forgetful@mail.test');
    // 129 characters exceed the maximum length. The refusal must not use up the code, which the
    // next line needs.
    expect((await confirm('forgetful@mail.test', code, 'x'.repeat(129))).error?.message).toBe('Invalid password reset request.');
    // Two resets race with one code and different passwords. One wins, and the check below finds
    // that exactly one of the three passwords signs in.
    const responses = await Promise.all(['new secret', 'another one'].map((password) => confirm('FORGETFUL@mail.test', code, password)));
    expect(responses.map((response) => response.status).sort()).toEqual([200, 400]);
    expect((await api('GET /api/auth/me', { token })).data.authenticated).toBe(false);
    const passwords = ['old secret', 'new secret', 'another one'];
    const logins = passwords.map((password) => api('POST /api/auth/login', { body: { identifier: 'forgetful', password } }));
    expect((await Promise.all(logins)).map((response) => response.status).sort()).toEqual([200, 401, 401]);

    await owner('unproved', 0);
    // An unverified, unknown, malformed or missing address gets the same answer as a real one, so
    // the response does not reveal who has an account.
    for (const email of ['unproved@mail.test', 'nobody@mail.test', 'nonsense', null]) expect((await request(email)).data).toEqual(data);
    expect((await api('POST /api/auth/password-reset/request', { body: '{' })).data).toEqual(data);
    expect(mailsTo('unproved@mail.test')).toHaveLength(0);
  });

  test('an account whose address was stored before addresses were normalized can be reset', async () => {
    await person('normalized', { email: 'same@mail.test', email_verified: 1 });
    // One host contains an underscore and the other address ends in a dot, and the dotless form of
    // the latter belongs to another account. Signing in by username shows that the reset reached
    // the account with the exact stored spelling.
    for (const [name, email] of Object.entries({ early_bird: 'early@my_host.test', odd_twin: 'same@mail.test.' })) {
      await person(name, { email, email_verified: 1, password_hash: 'any' });
      await request(email);
      expect((await confirm(email, await mailedCode(email))).status).toBe(200);
      expect((await api('POST /api/auth/login', { body: { identifier: name, password: 'new secret' } })).status).toBe(200);
    }
  });

  test.each([
    ['POST /api/auth/login', 'sign', 'INVALID_CREDENTIALS'],
    ['PUT /api/auth/profile', 'sign', undefined],
    ['PUT /api/auth/password', 'deriveBits', 'INVALID_CURRENT_PASSWORD'],
  ] as const)("a thief's %s that is in flight does not outlive the reset", async (line, step, errorCode) => {
    // Gives robbed_login, robbed_profile and robbed_password, one account for each case.
    const { id, username, token } = await owner(`robbed_${line.split('/').at(-1)}`);
    const email = `${username}@mail.test`;
    await request(email);
    const code = await mailedCode(email);
    // The owner's reset completes while the thief's request is waiting on this step.
    vi.spyOn(crypto.subtle, step).mockImplementationOnce(async (...given: unknown[]) => {
      // Runs inside the thief's request, at its first call of this crypto method. The replacement
      // holds for one call, so the reset's own crypto calls reach the real method and do not start
      // another reset.
      expect((await confirm(email, code)).status).toBe(200);
      // Lets the thief's request go on with the real result. Native crypto methods need
      // crypto.subtle as their receiver.
      return Reflect.apply(crypto.subtle[step], crypto.subtle, given);
    });
    // One body serves all three routes, each of which reads the fields that it knows.
    const body = { identifier: username, password: 'old secret', currentPassword: 'old secret' };
    expect((await api(line, { token, body })).error?.code).toBe(errorCode);
    vi.restoreAllMocks();
    // The profile update may finish without an error, but neither the stolen session nor one
    // created by the late login may remain.
    expect(await db.listAuthSessions(id)).toEqual([]);
    expect((await api('POST /api/auth/login', { body: { identifier: username, password: 'new secret' } })).status).toBe(200);
  });

  test('a reset that fails to revoke the sessions rolls back, and its code still works', async () => {
    const { id } = await owner('unlucky');
    const before = await db.findUserById(id);
    await request('unlucky@mail.test');
    const code = await mailedCode('unlucky@mail.test');
    // Makes any update of revoked_at abort, so the reset fails at the point where it ends the
    // sessions.
    await db.db.exec(`CREATE TRIGGER broken BEFORE UPDATE OF revoked_at ON auth_sessions BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
    const failed = await confirm('unlucky@mail.test', code);
    // Dropped before the assertions, because a failing one would leave the trigger in the shared
    // database for the tests that follow.
    await db.db.exec('DROP TRIGGER broken');
    expect(failed.error?.code).toBe('INTERNAL_ERROR');
    // The same row as before means that the new password was rolled back together with the failed
    // revocation.
    expect(await db.findUserById(id)).toEqual(before);
    expect((await confirm('unlucky@mail.test', code)).status).toBe(200);
  });

  test('a code is rejected once it has expired or the account has another address', async () => {
    const invalidators = {
      slow: (id: string) => db.change('UPDATE password_reset_challenges SET expires_at = ? WHERE user_id = ?', Date.now(), id),
      moved: (id: string) => db.markContactVerified(id, 'email', 'elsewhere@mail.test'),
    };
    // The code is read from the mail after the change, so it is the correct one for the old
    // address and is refused only because of that change.
    for (const [name, invalidate] of Object.entries(invalidators)) {
      const { id } = await owner(name);
      await request(`${name}@mail.test`);
      await invalidate(id);
      expect((await confirm(`${name}@mail.test`, await mailedCode(`${name}@mail.test`))).error?.code).toBe('INVALID_PASSWORD_RESET');
    }
  });

  test('four strangers with all the requests and guesses that they want cannot block a reset', async () => {
    const email = 'flooded@mail.test';
    await owner('flooded');
    await Promise.all(Array.from({ length: 50 }, () => request(email)));
    expect(mailsTo(email)).toHaveLength(3);
    const code = await mailedCode(email, 0);
    // 25 guesses from each of four clients. A code allows 25 in total and the owner needs four
    // below, three typos and the right one, so the strangers together may use up at most 21.
    await Promise.all(Array.from({ length: 100 }, (_, n) => guess(email, wrong(code), `stranger ${n % 4}`)));
    // One of the strangers even finds a code, but has no guess left.
    expect((await guess(email, code, 'stranger 0')).status).not.toBe(200);
    for (let typo = 0; typo < 3; typo++) expect((await guess(email, wrong(code), 'owner')).status).toBe(400);
    expect((await guess(email, code, 'owner')).status).toBe(200);
    // The newest of the three codes was not used, but a successful reset ends the others as well.
    expect((await guess(email, await mailedCode(email), 'owner')).error?.message).toBe('This password reset code is invalid or expired.');
    await request(email);
    // Passes only if a fresh mail was sent, since the earlier codes are dead. The three mails from
    // before the reset no longer block a new request.
    expect((await guess(email, await mailedCode(email), 'owner')).status).toBe(200);
  });

  test('a code has 25 guesses, however many clients guess', async () => {
    await owner('attacked');
    await request('attacked@mail.test');
    const code = await mailedCode('attacked@mail.test');
    // Each bot guesses once, so no limit per client applies; the total for the code is what runs
    // out. After that even the right code from a new client fails.
    await Promise.all(Array.from({ length: 25 }, (_, n) => guess('attacked@mail.test', wrong(code), `bot ${n}`)));
    expect((await guess('attacked@mail.test', code, 'owner')).status).toBe(400);
  });

  test('a client has 20 wrong guesses an hour at all accounts together, and right ones are free', async () => {
    const names = ['first', 'second', 'third', 'fourth', 'fifth', 'sixth'].map((name) => `${name}_of_many`);
    const emails = names.map((name) => `${name}@mail.test`);
    for (const name of names) await owner(name);
    for (const email of emails) await request(email);
    // Reads the newest mail for the address, so this is a correct guess from the client under
    // test.
    const attempt = async (email = '') => guess(email, await mailedCode(email), 'prober');
    expect((await attempt(emails[0])).status).toBe(200);
    // Guesses at an address without an account count too, so that the limit does not reveal which addresses have one.
    const targets = [...emails.slice(1), 'nobody@mail.test'];
    // Ten guesses at each of six addresses, one of which has no account. Just 20 get the answer
    // for a wrong code, and the success before them has not reduced that number.
    const guesses = await Promise.all(Array.from({ length: 60 }, (_, n) => guess(targets[n % 6] ?? '', '000000', 'prober')));
    expect(guesses.filter(({ status }) => status === 400)).toHaveLength(20);
    // Over the limit even a right code is refused, and the refusal does not use it up: the same
    // code works below.
    expect((await attempt(emails[1])).error).toMatchObject({ code: 'TOO_MANY_GUESSES' });
    // Moves the counted guesses back by 3,600,000 ms, one hour, which takes them out of the
    // window.
    await backdate('code_guesses', 3_600_000);
    expect((await attempt(emails[1])).status).toBe(200);
  });
});
