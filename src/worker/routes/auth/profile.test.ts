import { describe, expect, test } from 'vitest';
import { verifyJwt } from '../../../server/crypto.ts';
import { createTestApp } from '../../testing/api.ts';

const DAY = 86_400_000;

describe('profiles', () => {
  const { api, db, env, person } = createTestApp();
  const grant = (table: string, userId: string, plan: string) =>
    db.change(
      `INSERT INTO ${table} (user_id, product_type, plan_id, starts_at, expires_at, updated_at) VALUES (?, 'creator_tools', ?, 0, ?, 0)`,
      userId,
      plan,
      Date.now() + DAY,
    );

  test('an edit changes only the given fields and renews the token of the same session', async () => {
    const { id, token } = await person('ada', { bio: 'Stays', birth_date: '1990-05-05' });
    const body = {
      username: '@Ada_Obi',
      name: 'Ada  Ngozi Obi',
      dob: '1990-05-05',
      handedness: ' LEFT ',
      category: 'Business owner',
      mood: 'happy',
    };
    const { data } = await api('PATCH /api/auth/profile', { token, body });
    expect(data.user).toMatchObject({
      username: 'ada_obi',
      callName: 'Ada',
      bio: 'Stays',
      handedness: 'left',
      accountType: 'business',
      statusVibe: 'Feeling happy',
    });
    expect(await verifyJwt(data.token, env.JWT_SECRET ?? '')).toMatchObject({ sub: id, username: 'ada_obi', account_type: 'business' });
    expect((await api('GET /api/auth/me', { token })).data.user.name).toBe('Ada  Ngozi Obi');
    expect((await api('GET /api/auth/sessions', data)).data.sessions).toHaveLength(1);
    await api('POST /api/auth/logout', data);
    expect((await api('GET /api/auth/me', { token })).data.authenticated).toBe(false);
  });

  test("an edit that sends back the photo's short URL keeps the photo", async () => {
    const { id, token } = await person('pictured');
    const avatarAfter = async (avatar: string) => (await api('PUT /api/auth/profile', { token, body: { avatar } })).data.user.avatar;
    const photo = 'data:image/jpeg;base64,AAAA';
    for (const avatar of [photo, `/api/avatars/${id}?v=1`, `https://kelumi.test/api/avatars/${id}`])
      expect(await avatarAfter(avatar)).toBe(photo);
    for (const avatar of ['/avatars/ada.jpg', 'https://pictures.test/ada.jpg']) expect(await avatarAfter(avatar)).toBe(avatar);
  });

  test('after a change of the host name, owners and visitors get the new URL of uploaded media, which needs no plan', async () => {
    const upload = '/api/posts/media/users/ada/1.jpg';
    const { token } = await person('moved');
    await db.change("UPDATE users SET banner_url = ? WHERE username = 'moved'", `https://old.test${upload}`);
    const bannerUrl = `http://app.test${upload}`;
    expect((await api('GET /api/auth/profile/moved')).data.user.bannerUrl).toBe(bannerUrl);
    expect((await api('GET /api/auth/me', { token })).data.user.bannerUrl).toBe(bannerUrl);
    expect((await api('PUT /api/auth/profile', { token, body: { bannerUrl } })).data.user.bannerUrl).toBe(bannerUrl);
  });

  test('a new handle is stored as the server cleans it', async () => {
    const { token } = await person('cleaner');
    const rename = async (username: string) => (await api('PUT /api/auth/profile', { token, body: { username } })).data.user.username;
    expect(await rename('@Ola.Ade')).toBe('ola_ade');
    expect(await rename('x'.repeat(30))).toBe('x'.repeat(24));
  });

  test.each([
    [422, 'INVALID_BIRTH_DATE', { birthDate: '2020-01-01' }],
    [403, 'BIRTH_DATE_CHANGE_REQUIRES_REVIEW', { birth_date: '1991-05-05' }],
    [422, 'INVALID_GENDER', { gender: null }],
    [422, 'INVALID_HANDEDNESS', { handedness: 'both' }],
    [422, 'VALIDATION_FAILED', { username: '@x' }],
    [422, 'VALIDATION_FAILED', { username: '_support_' }],
    [422, 'VALIDATION_FAILED', { name: 'Kelumi Live Support' }],
    [422, 'VALIDATION_FAILED', { name: null, displayName: ' ' }],
    [422, 'VALIDATION_FAILED', { name: 'n'.repeat(81) }],
    [422, 'VALIDATION_FAILED', { bio: 'b'.repeat(2001) }],
    [422, 'VALIDATION_FAILED', { avatar: `data:image/png;base64,${'A'.repeat(500_000)}` }],
    [422, 'VALIDATION_FAILED', { website: 'w'.repeat(301) }],
    [409, 'USERNAME_TAKEN', { username: 'Holder' }],
  ])('returns %i %s for case %#', async (status, code, body) => {
    const { token } = await person(`p${Math.random().toString(36).slice(2, 12)}`, { birth_date: '1990-05-05' });
    if (status === 409) await person('holder');
    const response = await api('PUT /api/auth/profile', { token, body });
    expect([response.status, response.error?.code]).toEqual([status, code]);
  });

  test.each([
    ...['bio', 'location', 'website', 'category', 'avatar'].map((field) => ({ [field]: ['x'] })),
    { interests: { 0: 'Music' } },
    { interests: [['Music']] },
  ])('a value of the wrong type is rejected instead of clearing the field: %o', async (body) => {
    const { token } = await person(`typed_${Math.random().toString(36).slice(2, 12)}`);
    expect((await api('PUT /api/auth/profile', { token, body })).error?.code).toBe('VALIDATION_FAILED');
  });

  test('an account keeps a name and a handle that are older than the rules for them', async () => {
    const { id, token } = await person('ad.min', { display_name: 'Admin' });
    await db.change("UPDATE users SET username = 'Ad.Min' WHERE id = ?", id);
    expect((await api('PUT /api/auth/profile', { token, body: { bio: 'Songs' } })).status).toBe(200);
    const { data } = await api('PUT /api/auth/profile', { token, body: { username: '@ad.min', name: 'Admin', bio: 'Drums' } });
    expect(data.user).toMatchObject({ username: 'Ad.Min', name: 'Admin', bio: 'Drums' });
  });

  test('the defaults of bio and location are for fields never set, and cleared ones stay empty', async () => {
    const { id, token } = await person('blank');
    const shown = async () => (await api(`GET /api/auth/profile/${id}`)).data.user;
    expect(await shown()).toMatchObject({ bio: 'A legend has arrived', location: 'Lagos, Nigeria' });
    await api('PUT /api/auth/profile', { token, body: { bio: '', location: ' ' } });
    expect(await shown()).toMatchObject({ bio: '', location: '' });
  });

  test('two parallel edits are both kept', async () => {
    const { token } = await person('busy');
    await Promise.all([{ bio: 'Paints' }, { location: 'Accra' }].map((body) => api('PUT /api/auth/profile', { token, body })));
    expect((await api('GET /api/auth/profile', { token })).data.user).toMatchObject({ bio: 'Paints', location: 'Accra' });
  });

  test('premium fields need Creator Pro or Elite, and only checked values are stored', async () => {
    const { id, token } = await person('stylist');
    const edit = (body: unknown) => api('PUT /api/auth/profile', { token, body });
    const free = [
      { bannerUrl: '', themePreset: 'default', button_style: 'solid', audioIntroDuration: 0 },
      { audio_intro_duration: '0', audioIntroDuration: 25 },
      { theme_preset: null, themePreset: 'neon' },
      '{"audioIntroDuration":1e999}',
    ];
    for (const body of free)
      expect((await edit(body)).data.user).toMatchObject({ themePreset: 'default', audioIntroDuration: expect.toSatisfy((n) => !n) });

    const styled = {
      themePreset: 'neon',
      bannerUrl: 'https://pictures.test/banner.jpg',
      audioIntroDuration: 25,
      audioIntroUrl: `data:audio/webm;base64,${'A'.repeat(1_500_000)}`,
    };
    await grant('kelumi_product_subscriptions', id, 'creator_badge');
    // Databases from before the migrations may lack this table.
    await db.db.exec('DROP TABLE kelumi_test_entitlements');
    expect((await edit({ bannerUrl: styled.bannerUrl })).error?.code).toBe('PREMIUM_PROFILE_ENTITLEMENT_REQUIRED');
    await grant('kelumi_test_entitlements', id, 'creator_pro');
    expect((await edit(styled)).data.user).toMatchObject(styled);

    await db.change('DELETE FROM kelumi_test_entitlements');
    expect((await edit(styled)).status).toBe(200);
    expect((await edit({ themePreset: 'gold' })).status).toBe(403);
  });

  test('blank profile media is stored as empty', async () => {
    const { id, token } = await person('padded');
    const blank = ' '.repeat(100_000);
    await api('PUT /api/auth/profile', { token, body: { bannerUrl: blank, headerVideoUrl: blank, audioIntroUrl: blank } });
    expect(await db.findUserById(id)).toMatchObject({ banner_url: null, header_video_url: null, audio_intro_url: null });
  });

  test('all media of a profile together stays within the row limit, counted in bytes and under parallel edits', async () => {
    const { id, token } = await person('heavy');
    await grant('kelumi_test_entitlements', id, 'creator_pro');
    const edit = async (body: object) => {
      const { status, error } = await api('PUT /api/auth/profile', { token, body });
      return `${status} ${error?.code ?? ''}`.trim();
    };
    const tooLarge = '400 PROFILE_MEDIA_TOO_LARGE';
    for (const bannerUrl of ['A'.repeat(3_000_000), '₦'.repeat(700_000)].map((data) => `data:image/png;${data}`))
      expect(await edit({ bannerUrl })).toBe(tooLarge);
    const media = `data:video/mp4;base64,${'A'.repeat(1_000_000)}`;
    expect((await Promise.all([edit({ bannerUrl: media }), edit({ audioIntroUrl: media })])).sort()).toEqual(['200', tooLarge]);
    expect(await edit({ bannerUrl: '', audioIntroUrl: '', headerVideoUrl: media })).toBe('200');
  });

  test('a public profile is readable by id or handle and omits private fields', async () => {
    const { id, token } = await person('chidi', { email: 'chidi@mail.test' });
    await grant('kelumi_product_subscriptions', id, 'creator_badge');
    for (const name of [id, 'chidi', '%40CHIDI', 'chidi/posts']) {
      const { user } = (await api(`GET /api/auth/profile/${name}`)).data;
      expect(user).toMatchObject({ id, handle: '@chidi', isVerified: true });
      expect(user).not.toHaveProperty('email');
    }
    expect((await api('GET /api/auth/profile/', { token })).data.user).toMatchObject({ email: 'chidi@mail.test', isVerified: true });
    expect((await api('GET /api/auth/me', { token })).data.user.isVerified).toBe(false);
    expect((await api('GET /api/auth/profile')).status).toBe(401);
    expect((await api('GET /api/auth/profile/nobody')).error?.message).toBe('User profile not found.');
  });
});
