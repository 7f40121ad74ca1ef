/*
 * Tests the hash queue directly and through the login, sign-up and PIN routes. The tests fill the
 * running slots and a lane with hashes that wait on a promise, check who is refused or has to
 * wait, and then release them. The queue's state belongs to the module and is shared by all apps
 * here, so each test must empty it before it ends.
 */
import { beforeAll, expect, test } from 'vitest';
import { hashWalletPin } from '../server/walletPin.ts';
import { enableHashQueue, queueHash } from './hashQueue.ts';
import { createTestApp } from './testing/api.ts';

// Vitest calls the returned function at the end: other tests can run in the same process.
beforeAll(enableHashQueue);

/** Occupies the queue with hashes that run until the returned function is called. */
function occupy(count: number, lane = 'attacker') {
  const gate = Promise.withResolvers<void>();
  // `queueHash` takes a slot or joins its lane before it first yields, so the queue is already
  // filled when `occupy` returns.
  const hashes = Array.from({ length: count }, () => queueHash(lane, () => gate.promise));
  return () => {
    gate.resolve();
    return Promise.all(hashes);
  };
}

test('two hashes run at once, a failure frees its slot, and a PIN does not wait behind all passwords', async () => {
  const started: string[] = [];
  let running = 0;
  let peak = 0;
  const hash = (name: string) => async () => {
    started.push(name);
    peak = Math.max(peak, ++running);
    await new Promise(setImmediate);
    running--;
    throw new Error('Hashing failed.');
  };
  const passwords = Array.from({ length: 20 }, () => queueHash('attacker', hash('password')));
  // Two passwords start at once. The first free slot goes to the password lane, the next to Ada's,
  // so the PIN is fourth, at index 3.
  await Promise.allSettled([...passwords, queueHash('ada', hash('pin'))]);
  expect([peak, started.length, started.indexOf('pin')]).toEqual([2, 21, 3]);
});

test('a client with a full lane gets 429 instead of "invalid credentials", and others sign up and in as usual', async () => {
  const env = { CLIENT_ADDRESS: 'attacker' };
  const [attacker, other] = [createTestApp(env), createTestApp()];
  const password = 'correct horse';
  const body = { username: 'ada', password, confirmPassword: password, birth_date: '1995-05-05', gender: 'female' };
  // Two hashes run and 64 wait, which fills the lane.
  const release = occupy(66);
  for (const route of ['login', 'register']) {
    expect(await attacker.api(`POST /api/auth/${route}`, { body })).toMatchObject({ status: 429, error: { code: 'SERVER_BUSY' } });
  }
  // Awaiting this before the release would hang, as its hash needs a slot.
  const signUp = other.api('POST /api/auth/register', { body });
  await release();
  expect([(await signUp).status, (await other.api('POST /api/auth/login', { body })).status]).toEqual([201, 200]);
});

test('PINs rejected by a full queue use no attempt, and a flood of PINs or logins does not block another user', async () => {
  const { api, person, db } = createTestApp();
  const eve = await person('eve');
  await db.setWalletPin(eve.id, await hashWalletPin('481516'));
  const releaseLogins = occupy(66);
  // The logins already hold both slots, so all 64 wait and fill Eve's lane. In the reverse order
  // two would run and leave room in it.
  const releasePins = occupy(64, eve.id);

  expect((await api('POST /api/wallet/pin/verify', { token: eve.token, body: { pin: '000001' } })).status).toBe(429);
  expect((await db.getWalletPin(eve.id))?.failed_attempts).toBe(0);
  const otherUser = queueHash('ada', async () => 'hashed');
  await Promise.all([releaseLogins(), releasePins()]);
  expect(await otherUser).toBe('hashed');
});
