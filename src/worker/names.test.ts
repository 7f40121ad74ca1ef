/*
 * Runs two lists of names through the display-name check and the handle check, and feeds strings
 * that show nothing, or that reverse text, to the display-name check alone.
 */
import { expect, test } from 'vitest';
import { isFreeHandle, isFreeName } from './names.ts';

test('nobody can pose as Kelumi, and ordinary names stay free', () => {
  const official = [
    'KELUMI',
    'K.E.L.U.M.I. ✓',
    'Kelumi™',
    'Ｋｅｌｕｍｉ',
    'Кеlumi',
    'ke\u200blumi',
    '_ke1umi_2',
    'Kelumi Live Support',
    'Kelumi Refund Department',
    'mykelumiwallet',
    'kelumi_payouts',
    'Kelumi Bonus',
    'Support Team',
    'Customer Care',
    'Hélp',
    '5upp0rt',
    'adm1n',
    '_admin_2',
  ];
  const ordinary = [
    'Kelumi Lagos',
    'kelumifan',
    'Kelumi Bankole',
    'kelumi_member',
    'Team',
    'staff',
    'Bonus',
    'support_ngozi',
    'adminah',
    'helpful',
    'Ikelu Michael',
    'Келими',
    '2026',
    '🥁',
  ];
  // An official name let through would appear in the result, and an ordinary one refused would be
  // missing, so one comparison catches both errors.
  expect([...official, ...ordinary].filter(isFreeName)).toEqual(ordinary);
  expect([...official, ...ordinary].filter(isFreeHandle)).toEqual(ordinary);
});

test.each(['', ' \u200b\u00a0', '\u3164', '\u2800\u2800', '\u0301', '\u202eimulek'])(
  'a display name cannot be invisible or reversed: "%s"',
  (name) => {
    expect(isFreeName(name)).toBe(false);
  },
);
