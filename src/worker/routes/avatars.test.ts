import { expect, test } from 'vitest';
import { getFeedAvatarUrl } from '../avatarUrl.ts';
import { createTestApp } from '../testing/api.ts';

test('lists carry a short address for a picture that is stored inside its row, and it leads to the picture', async () => {
  const { person, raw } = createTestApp();
  const bytes = Uint8Array.from({ length: 256 }, (_, index) => index);
  const picture = `data:image/PNG;base64,${Buffer.from(bytes).toString('base64')}`;
  const { id } = await person('ada', { avatar_url: picture });
  const answer = await raw(`GET ${getFeedAvatarUrl(picture, id, '')}`);
  expect(answer.headers.get('Content-Type')).toBe('image/png');
  expect(new Uint8Array(await answer.arrayBuffer())).toEqual(bytes);

  expect(getFeedAvatarUrl('data:image/png;base64,abc', 'usr_1', 'http://localhost:3000')).toBe(
    'http://localhost:3000/api/avatars/usr_1?v=p-1k7l3ft',
  );
  const { id: plain } = await person('obi', { avatar_url: 'https://pictures.test/a.png' });
  const { id: broken } = await person('eve', { avatar_url: 'data:image/png;base64,@' });
  for (const nobody of [plain, broken, 'usr_none']) expect((await raw(`GET /api/avatars/${nobody}`)).status).toBe(404);
  expect(
    ['https://pictures.test/a.png ', ' ', 'data:image/svg+xml;base64,abc'].map((text) => getFeedAvatarUrl(text, '', '', 'none')),
  ).toEqual(['https://pictures.test/a.png', 'none', 'data:image/svg+xml;base64,abc']);
});
