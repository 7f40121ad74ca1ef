import { expect, test } from 'vitest';
import { mailboxOf, normalizeEmail } from './emailAddress.ts';

test.each([
  ['a@b.c', 'a@b.c'],
  [' A.b+c@Mail.example.TEST ', 'a.b+c@mail.example.test'],
  ['ada@ma\u00adil.test', 'ada@mail.test'],
  ['a\u200bda@mail.test\u2060', 'ada@mail.test'],
  ['ada@mail.test.', 'ada@mail.test'],
  ['ａda@ⓜail.test', 'ada@mail.test'],
  ['ada@MÜLLER.de', 'ada@xn--mller-kva.de'],
])('%j is stored as %s', (typed, stored) => {
  expect(normalizeEmail(typed)).toBe(stored);
  expect(normalizeEmail(stored)).toBe(stored);
});

test('what no mail system accepts is refused', () => {
  const domains = ['', 'b', '.c', 'b.', 'b..c', 'b@c.d', 'b.c,1', 'b.c;', 'b.c/d', 'b%2ec.d', 'b.c:25', 'b_c.d', '-b.c', '127.1', 'b.c..'];
  const others = ['', 'a', '@b.c', '.a@b.c', 'a b@c.d', '<a@b.c>', 'x:a@b.c', 'a\0@b.c', `a@${'.'.repeat(1_000_000)} `];
  expect([...domains.map((domain) => `a@${domain}`), ...others].filter(normalizeEmail)).toEqual([]);
});

test('addresses that reach the same mailbox count as one', () => {
  const same = ['adaobi@gmail.com', 'Ada.Obi+news@gmail.com', 'ada-o_bi@googlemail.com', 'adaobi@gma\u00adil.com.'];
  expect(new Set(same.map(mailboxOf)).size).toBe(1);
  expect(mailboxOf('ada@müller.de')).toBe(mailboxOf('ada@xn--mller-kva.de'));
});
