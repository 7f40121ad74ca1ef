import { expect, test } from 'vitest';
import { isFreeHandle, isFreeName } from './names.ts';

test('nobody can pose as Kelumi, and ordinary names stay free', () => {
  const official = [
    'kelumi',
    'k3lumi',
    '_ke1umi_',
    'kelumii',
    'kelurni_2',
    'kelumisupportteam',
    'adm1n',
    'admin_2',
    '_support_',
    '5upp0rt',
    'kelumi_official',
    'teamkelumi',
    'help_desk',
    'thekelumi',
    'kelumihq',
    'the_kelumi_support',
  ];
  const ordinary = [
    'support_ngozi',
    'teamada',
    'adminah',
    'kelumi_lagos',
    'kelumi_member',
    'tm_kelumi',
    'theteam',
    'customer',
    'helpful',
    'walt',
    '2026',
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
    'Kelumi  Support ✓',
    'Ｋｅｌｕｍｉ',
    'Hélp',
    'Кеlumi Suрроrt',
    'ᴋᴇʟᴜᴍɪ',
    '@dmin',
    'Kelumi Customer Care',
    'Customer Support',
    'Kelumi™',
    'Support ™',
    '\u202eimulek',
  ];
  const free = ['Адам', '李', 'Team Ada', '🥁', 'Ṣọlá', 'Mɛnsa'];
  expect([...refused, ...free].filter(isFreeName)).toEqual(free);
});
