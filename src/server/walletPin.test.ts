import { expect, test } from 'vitest';
import {
  createWalletAuthToken,
  generateInAppRecoveryCode,
  hashInAppRecoveryCode,
  hashWalletPin,
  maskContact,
  normalizeRecoveryCode,
  validatePinFormat,
  verifyWalletAuthToken,
  verifyWalletPin,
} from './walletPin.ts';

test('a PIN must be six non-trivial digits, and its hash matches only that PIN', async () => {
  for (const pin of [123456, '12345', '1234567', 'abcdef', '12345６', null])
    expect(validatePinFormat(pin)).toEqual({ valid: false, reason: 'Wallet PIN must be exactly 6 numeric digits.' });
  for (const pin of ['000000', '999999', '123456', '654321'])
    expect(validatePinFormat(pin)).toEqual({ valid: false, reason: 'PIN is too simple. Avoid repeated or sequential digits.' });
  expect(validatePinFormat('234567')).toEqual({ valid: true });

  await expect(hashWalletPin('111111')).rejects.toThrow('PIN is too simple.');
  const hash = await hashWalletPin('482915');
  expect(hash).toMatch(/^pbkdf2:100000:[0-9a-f]{32}:[0-9a-f]{64}$/);
  expect(await hashWalletPin('482915')).not.toBe(hash);
  expect(await verifyWalletPin('482915', hash)).toBe(true);
  for (const [pin, stored] of [
    ['482916', hash],
    ['123', hash],
    [482915, hash],
    ['482915', hash.replace('pbkdf2', 'md5')],
    ['482915', hash.split(':').slice(0, 3).join(':')],
    ['482915', undefined],
  ])
    expect([pin, await verifyWalletPin(pin, stored)]).toEqual([pin, false]);
});

test('recovery codes ignore case and separators, and contacts are masked', async () => {
  const code = generateInAppRecoveryCode();
  expect(code).toMatch(/^KELUMI(?:-[2-9A-HJ-NP-Z]{4}){3}$/);
  expect(normalizeRecoveryCode(code)).toHaveLength(18);
  const typed = code.toLowerCase().replaceAll('-', ' ');
  expect(await hashInAppRecoveryCode(typed, 'usr_a')).toBe(await hashInAppRecoveryCode(code, 'usr_a'));
  expect(await hashInAppRecoveryCode(code, 'usr_b')).not.toBe(await hashInAppRecoveryCode(code, 'usr_a'));

  const masked = { '+2348012345678': '+234****678', 'ada@mail.test': 'a***a@mail.test', 'ab@mail.test': 'a***@mail.test', '123456': '***' };
  for (const [target, shown] of Object.entries(masked)) expect(maskContact(target)).toBe(shown);
});

test('a wallet token is valid only for its user, version and lifetime', async () => {
  const { token } = await createWalletAuthToken('usr_a', 3, 'secret');
  const [payload = '', signature = ''] = token.split('.');
  const { token: expired } = await createWalletAuthToken('usr_a', 3, 'secret', -1000);
  expect(await verifyWalletAuthToken(token, 'usr_a', 3, 'secret')).toEqual({ valid: true });
  const rejected: [unknown, string, number, string][] = [
    ['', 'usr_a', 3, 'Missing authorization token.'],
    ['abc', 'usr_a', 3, 'Malformed authorization token format.'],
    [`${token}.x`, 'usr_a', 3, 'Malformed authorization token format.'],
    [`%%%.${signature}`, 'usr_a', 3, 'Authorization token decode failure.'],
    [`${payload}.${signature.slice(0, -4)}zzzz`, 'usr_a', 3, 'Invalid token cryptographic signature.'],
    [`${btoa(atob(payload).replace('usr_a', 'usr_b'))}.${signature}`, 'usr_b', 3, 'Invalid token cryptographic signature.'],
    [token, 'usr_b', 3, 'Token user mismatch.'],
    [token, 'usr_a', 4, 'Session authorization has been revoked or superseded.'],
    [expired, 'usr_a', 3, 'Wallet authorization token has expired.'],
  ];
  for (const [given, user, version, reason] of rejected)
    expect(await verifyWalletAuthToken(given, user, version, 'secret')).toEqual({ valid: false, reason });
});
