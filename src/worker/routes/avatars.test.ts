import { expect, test } from 'vitest';
import { getFeedAvatarUrl } from '../avatarUrl.ts';
import { createTestApp } from '../testing/api.ts';

test('an inline avatar is listed as a short URL that serves the image', async () => {
  const { person, raw } = createTestApp();
  const bytes = Uint8Array.from({ length: 256 }, (_, index) => index);
  const picture = `data:image/PNG;base64,${Buffer.from(bytes).toString('base64')}`;
  const { id } = await person('ada', { avatar_url: picture });
  const response = await raw(`GET ${getFeedAvatarUrl(picture, id, '')}`);
  expect(response.headers.get('Content-Type')).toBe('image/png');
  expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes);

  expect(getFeedAvatarUrl('data:image/png;base64,abc', 'usr_1', 'http://localhost:3000')).toBe(
    'http://localhost:3000/api/avatars/usr_1?v=p-1k7l3ft',
  );
  const { id: plain } = await person('obi', { avatar_url: 'https://pictures.test/a.png' });
  const { id: broken } = await person('eve', { avatar_url: 'data:image/png;base64,@' });
  for (const userId of [plain, broken, 'usr_none']) expect((await raw(`GET /api/avatars/${userId}`)).status).toBe(404);
  expect(
    ['https://pictures.test/a.png ', ' ', 'data:image/svg+xml;base64,abc'].map((text) => getFeedAvatarUrl(text, '', '', 'none')),
  ).toEqual(['https://pictures.test/a.png', 'none', 'data:image/svg+xml;base64,abc']);
});
