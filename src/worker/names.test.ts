import { expect, test } from 'vitest';
import { isFreeHandle, isFreeName } from './names.ts';

test('nobody can pose as Kelumi, and ordinary names stay free', () => {
  const official = [
    'kelumi',
    'k3lumi',
    '_ke1umi_',
    'kelumii',
    'kelurni_2',
    'ke_lumi',
    'kelumi_payout',
    'mykelumiwallet',
    'kelumi_lagos',
    'adm1n',
    'admin_2',
    '_support_',
    '5upp0rt',
    'help_desk',
  ];
  const ordinary = [
    'support_ngozi',
    'teamada',
    'adminah',
    'ikelu_michael',
    'kelu_michael',
    'kemi_lumi',
    'theteam',
    'customer',
    'helpful',
    'walt',
    '2026',
    // Given by the system to people of whom it knows no name.
    'kelumi_member',
  ];
  expect([...official, ...ordinary].filter(isFreeHandle)).toEqual(ordinary);
});

test('a display name has a visible character and is not an official one', () => {
  const refused = [
    '',
    ' \u200b\u00a0',
    '\u3164',
    '\u2800\u2800',
    '\u0301',
    'KELUMI',
    'Kelumi Live Support',
    'Kelumi Refund Department',
    'Ｋｅｌｕｍｉ',
    'K.E.L.U.M.I. ✓',
    'ke\u200blumi',
    'ĸelumi',
    'kelµmi',
    'Kеłumi',
    'Кеlumi Suрроrt',
    'ᴋᴇʟᴜᴍɪ',
    'ꓗꓰꓡꓴꓟꓲ',
    '🅺🅴🅻🆄🅼🅸 Pay',
    'Hélp',
    '@dmin',
    'Customer Support',
    'Kelumi™',
    'Support ™',
    '\u202eimulek',
  ];
  const free = ['Адам', 'Келими', '李', 'ኬሚ Lumi', 'Team Ada', '🥁', 'Ṣọlá', 'Mɛnsa', 'Ikelu Michael', 'Kɛlɛ Mikɛ'];
  expect([...refused, ...free].filter(isFreeName)).toEqual(free);
});
