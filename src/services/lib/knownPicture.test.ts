import { expect, test, vi } from 'vitest';

test('a picture is known if it is an inline photo, ours or from a sign-in provider', async () => {
  vi.stubGlobal('location', new URL('https://kelumi.test/home'));
  vi.stubEnv('VITE_API_BASE_URL', 'https://api.kelumi.test');
  const { knownPicture } = await import('./knownPicture.ts');
  const known = [
    '/avatars/ada.jpg',
    'data:image/png;base64,AAAA',
    'blob:https://kelumi.test/1',
    'https://kelumi.test/a.png',
    'https://api.kelumi.test/api/avatars/usr_1',
    'https://lh3.googleusercontent.com/a/1',
  ];
  const foreign = [
    'https://spy.test/a.png',
    '//spy.test/a.png',
    '/\\spy.test/a.png',
    '/\t/spy.test/a.png',
    'http:spy.test/a.png',
    'da\tta: image/SVG+xml,<svg/>',
    // Anybody can rent a server with such a name.
    'https://1.2.3.4.bc.googleusercontent.com/a.png',
  ];
  expect([...known, ...foreign].filter(knownPicture)).toEqual(known);
});
