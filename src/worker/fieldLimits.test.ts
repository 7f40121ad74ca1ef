/*
 * Sends oversized input to the API routes and expects it to be turned away. The first test puts
 * one long text into a single field per route and checks status and message. The second covers
 * size that comes from nested brackets, base64 or percent-encoding. All requests go to one app,
 * and some carry the token of the same person.
 */
import { expect, test } from 'vitest';
import { createTestApp } from './testing/api.ts';

const { api, person } = createTestApp();
const { token } = await person('ada');
const TOO_LONG = 'One of the fields is too long.';
/**
 * 18,000 characters, above the limit of 16,384, and 9,000 entries for a route that splits the text
 * at its commas.
 */
const long = 'a,'.repeat(9000);
const signUp = { name: 'Obi', birthDate: '1990-01-01', gender: 'male' };

test.each<[line: string, field: string, rest?: object]>([
  ['POST /api/auth/register', 'interests', signUp],
  ['POST /api/auth/register', 'name', signUp],
  ['POST /api/auth/register', 'username', signUp],
  ['POST /api/auth/register', 'phoneNumber', signUp],
  ['POST /api/auth/register', 'password', signUp],
  ['POST /api/auth/login', 'identifier', { password: 'secret' }],
  ['POST /api/auth/login', 'password', { identifier: 'ada' }],
  ['PUT /api/auth/profile', 'username'],
  ['PUT /api/auth/contact', 'phone'],
  ['PUT /api/auth/password', 'newPassword'],
  ['POST /api/auth/otp/send', 'target'],
  ['POST /api/auth/google', 'idToken'],
  ['POST /api/wallet/tip', 'narration'],
  ['POST /api/wallet/pin/recovery/use-code', 'recoveryCode'],
])('%s rejects an oversized %s before working on it', async (line, field, rest) => {
  // The long text is spread in last so that it replaces a valid value of the same name, as for
  // `name` in `signUp`.
  const { status, error } = await api(line, { token, body: { ...rest, [field]: long } });
  expect([status, error?.message]).toEqual([line.includes('wallet') ? 400 : 422, TOO_LONG]);
});

test('structure hidden by nesting, base64 or percent-encoding is bounded too', async () => {
  const nested = `{"interests":${'['.repeat(15_000)}${']'.repeat(15_000)}}`;
  expect((await api('PUT /api/auth/profile', { token, body: nested })).status).toBe(422);

  // 60,000 brackets become 80,000 characters of base64.
  const response = { response: { clientDataJSON: btoa('['.repeat(60_000)) } };
  expect((await api('POST /api/auth/passkeys/login/verify', { body: { response } })).error?.message).toBe(TOO_LONG);

  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
  expect((await api('POST /api/auth/apple/callback', { headers, body: `user=${'%5B'.repeat(30_000)}` })).data).toContain(TOO_LONG);
});
