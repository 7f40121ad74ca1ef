/*
 * Checks how a verified identity from a sign-in provider becomes an account: created once, named,
 * linked, completed later, or refused. The tests call the resolver directly and then read the user
 * and link rows. They share one database, so handles and addresses taken in one test stay taken in
 * the next, and some expectations depend on that order.
 */
import { describe, expect, test } from 'vitest';
import { createTestApp } from '../testing/api.ts';
import { findExistingProviderUser, resolveOrLinkProviderUser } from './accounts.ts';
import type { VerifiedProviderIdentity } from './identity.ts';

let people = 0;
/**
 * Each call makes up a new subject and thus a new identity. To sign in again as the same one, a
 * test reuses the object or its subject.
 */
const person = (given: Partial<VerifiedProviderIdentity> = {}): VerifiedProviderIdentity => ({
  provider: 'google',
  subject: `subject-${++people}`,
  email: null,
  emailVerified: true,
  isPrivateRelay: false,
  displayName: null,
  firstName: null,
  lastName: null,
  avatarUrl: null,
  ...given,
});

describe('resolving a provider identity to an account', () => {
  const { db, person: member } = createTestApp();

  test('parallel first sign-ins create one account', async () => {
    const ada = person({ displayName: 'Ada Obi', email: 'ada@mail.test' });
    const found = await Promise.all(Array.from({ length: 8 }, () => resolveOrLinkProviderUser(db, ada)));
    expect(new Set(found.map(({ user }) => user.id)).size).toBe(1);
    // Equal ids alone would not reveal a leftover account from a sign-in that lost the race, so
    // the rows are counted too.
    expect(await db.list(`SELECT id FROM users WHERE username LIKE 'ada%'`)).toHaveLength(1);

    // Different users with the same name get distinct handles, also in parallel.
    const namesakes = Array.from({ length: 4 }, () => resolveOrLinkProviderUser(db, person({ displayName: 'Same Name' })));
    const handles = (await Promise.all(namesakes)).map(({ user }) => user.username);
    // One of the four gets the plain handle. It sorts first because the others are longer strings
    // or differ from it.
    expect(handles.toSorted()[0]).toBe('same_name');
    expect(new Set(handles).size).toBe(4);
  });

  test('new accounts derive a name and a free handle from the identity', async () => {
    // The handle comes from the display name if that yields usable letters, as 'Zoë  Ann-Lee'
    // becomes `zoe_annlee`, and otherwise from the part of the address before the @. A private
    // relay address gives neither a name nor a handle. The last name is what remains of the full
    // name after the first.
    const cases: [given: Partial<VerifiedProviderIdentity>, handle: string, name: string, first: string, last: string | null][] = [
      [{ displayName: 'Zoë  Ann-Lee', firstName: 'Zoë' }, 'zoe_annlee', 'Zoë  Ann-Lee', 'Zoë', 'Ann-Lee'],
      [{ displayName: 'Адам', firstName: 'Адам', email: 'mary.jane-watson@mail.test' }, 'mary_jane_watson', 'Адам', 'Адам', null],
      [{ email: 'anna-maria.lee@mail.test' }, 'anna_maria_lee', 'Anna Maria Lee', 'Anna', 'Maria Lee'],
      // Others would not see the posts of @demo_x, @demo_kelumi or @demo_1234, and @user_one would never be shown.
      [{ displayName: 'Demo X', firstName: 'Demo' }, 'demo', 'Demo X', 'Demo', 'X'],
      [{ displayName: 'Demo Y', firstName: 'Demo', email: 'yemi@mail.test' }, 'yemi', 'Demo Y', 'Demo', 'Y'],
      [{ displayName: 'User One', firstName: 'User' }, 'user', 'User One', 'User', 'One'],
      [{ email: 'x1@relay.test', isPrivateRelay: true }, 'kelumi_member', 'Kelumi Member', 'Kelumi', 'Member'],
    ];
    for (const [given, handle, display_name, first_name, last_name] of cases) {
      const { user, isNewUser } = await resolveOrLinkProviderUser(db, person(given));
      expect({ ...user, isNewUser }).toMatchObject({ username: handle, display_name, first_name, last_name, isNewUser: true });
    }
    // With no name and no address the fallback handle applies. The relay case above already took
    // `kelumi_member`, so this one needs a number.
    const { user } = await resolveOrLinkProviderUser(db, person());
    expect(user.username).toMatch(/^kelumi_member_\d{3,4}$/);
  });

  test('a name that would pose as Kelumi, or that nobody can see, is replaced', async () => {
    for (const displayName of ['Kelumi Support', '\u3164']) {
      const { user } = await resolveOrLinkProviderUser(db, person({ displayName, email: 'admin@mail.test', emailVerified: false }));
      // Only the start of the handle is compared, because the plain one is taken. The address must
      // not supply it either, or it would be `admin`.
      expect(user).toMatchObject({ display_name: 'Kelumi Member', username: expect.stringMatching(/^kelumi_member/) });
    }
  });

  test('a linked account fills in a missing avatar or e-mail and keeps existing ones', async () => {
    const bare = person();
    const { user: first } = await resolveOrLinkProviderUser(db, bare);
    await member('owner', { email: 'taken@mail.test', email_verified: 1 });
    const known = async (more: object) => (await resolveOrLinkProviderUser(db, { ...bare, ...more })).user;
    // An address that belongs to another account is left out without failing the sign-in, and the
    // avatar is still filled in.
    expect(await known({ email: 'taken@mail.test', avatarUrl: 'one.png' })).toMatchObject({
      id: first.id,
      email: null,
      avatar_url: 'one.png',
    });
    expect(await known({ email: 'free@mail.test', avatarUrl: 'two.png' })).toMatchObject({
      email: 'free@mail.test',
      avatar_url: 'one.png',
    });
    const link = await db.findAuthProviderIdentity('google', ` ${bare.subject} `);
    // The link follows the provider's latest values, while the user keeps the first avatar. The
    // spaces around the subject in the lookup do not matter.
    expect(link).toMatchObject({ user_id: first.id, provider_email: 'free@mail.test', avatar_url: 'two.png', email_verified: 1 });
    await db.updateUserProfile(first.id, { interests: '["music"]' });
    // Once interests are stored, a further sign-in no longer counts as that of a new user.
    expect((await resolveOrLinkProviderUser(db, bare)).isNewUser).toBe(false);
  });

  test('the onboarding of a new user is stored, so that a reload continues it, until it is completed', async () => {
    const ada = person();
    const onboarding = async () => (await resolveOrLinkProviderUser(db, ada)).user;
    const started = { onboarding_status: 'in_progress', onboarding_step: 'mood' };
    const { id } = await onboarding();
    // Reads the stored row, because a reload cannot rely on what the sign-in returned.
    expect(await db.findUserById(id)).toMatchObject(started);
    // An account from before this was stored.
    await db.change('UPDATE users SET onboarding_status = NULL, onboarding_step = NULL WHERE id = ?', id);
    expect(await onboarding()).toMatchObject(started);
    await db.updateOnboardingState(id, 'completed', true);
    // A later sign-in fills in a missing state but must not restart a completed one.
    expect(await onboarding()).toMatchObject({ onboarding_status: 'completed' });
  });

  test('a signed-in user cannot link an identity whose address belongs to another account', async () => {
    const eve = await member('eve');
    // This address was taken by `owner` in an earlier test. Here a user is already signed in, so
    // the conflict is an error instead of being passed over.
    const identity = person({ email: 'taken@mail.test' });
    await expect(resolveOrLinkProviderUser(db, identity, eve.id)).rejects.toMatchObject({ status: 409, code: 'EMAIL_TAKEN' });
    // Without the address only the subject can match, so null shows that the refused attempt left
    // no link behind.
    expect(await findExistingProviderUser(db, { ...identity, email: null })).toBeNull();
  });
});
