import { uniqueFailure } from '../../server/data/connection.ts';
import type { NewProviderIdentity } from '../../server/data/providers.ts';
import type { UserRow } from '../../server/data/users.ts';
import type { KelumiDatabase } from '../../server/db.ts';
import { newId } from '../../server/ids.ts';
import { ProviderAuthError } from '../router.ts';
import { generateUniqueKelumiHandle } from './handles.ts';
import { joinNames, nameOrNull, splitFullName, type VerifiedProviderIdentity } from './identity.ts';

export interface ResolvedAccount {
  user: UserRow;
  isNewUser: boolean;
}

export const hasCompletedOnboarding = (user: UserRow): boolean => !!(user.mood?.trim() || user.interests?.trim());

function newLink(identity: VerifiedProviderIdentity): Omit<NewProviderIdentity, 'userId'> {
  return {
    id: newId('idp'),
    provider: identity.provider,
    providerSubject: identity.subject,
    providerEmail: identity.email,
    emailVerified: identity.emailVerified,
    isPrivateRelay: identity.isPrivateRelay,
    profileName: identity.displayName,
    avatarUrl: identity.avatarUrl,
  };
}

/**
 * Runs a resolution again when a unique key refused it: another request linked the identity, or took the handle or the
 * address, after this one had looked. The next look finds what the other one made.
 */
async function retryWhenOvertaken<T>(resolve: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await resolve();
    } catch (error) {
      if (!uniqueFailure(error) || attempt === 5) throw error;
    }
  }
}

/** The account that this identity already opens; the link takes over what the provider says now. */
async function findLinkedUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  const link = await db.findAuthProviderIdentity(identity.provider, identity.subject);
  const user = link && (await db.findUserById(link.user_id));
  if (user) await db.upsertAuthProviderIdentity({ ...newLink(identity), userId: user.id });
  return user;
}

/** The account that owns the identity's address, linked now. Only an address proven on both sides may open it. */
async function linkEmailOwner(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  const owner = identity.email ? await db.findUserByEmail(identity.email) : null;
  if (!owner) return null;
  if (!identity.emailVerified || owner.email_verified !== 1)
    throw new ProviderAuthError(
      'An Kelumi account with this email already exists. Please sign in to your existing account and verify your email to link this sign-in method.',
      'ACCOUNT_LINK_VERIFICATION_REQUIRED',
      409,
    );
  await db.linkAuthProviderIdentity({ ...newLink(identity), userId: owner.id });
  return owner;
}

export function findExistingProviderUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  return retryWhenOvertaken(async () => (await findLinkedUser(db, identity)) ?? (await linkEmailOwner(db, identity)));
}

async function fillAvatar(db: KelumiDatabase, user: UserRow, identity: VerifiedProviderIdentity): Promise<UserRow> {
  return user.avatar_url || !identity.avatarUrl ? user : db.updateUserProfile(user.id, { avatar_url: identity.avatarUrl });
}

/** Gives an account without an address the one that the provider vouches for, unless another account owns it. */
async function fillEmail(db: KelumiDatabase, user: UserRow, identity: VerifiedProviderIdentity): Promise<UserRow> {
  if (user.email || !identity.email || !identity.emailVerified || (await db.findUserByEmail(identity.email))) return user;
  return db.markContactVerified(user.id, 'email', identity.email);
}

/** Adds the identity to the account that is signed in. */
async function linkSignedInUser(db: KelumiDatabase, user: UserRow, identity: VerifiedProviderIdentity): Promise<UserRow> {
  const owner = identity.email ? await db.findUserByEmail(identity.email) : null;
  if (owner && owner.id !== user.id)
    throw new ProviderAuthError('This provider email is already associated with another Kelumi account.', 'EMAIL_TAKEN', 409);
  await db.linkAuthProviderIdentity({ ...newLink(identity), userId: user.id });
  return fillAvatar(db, await fillEmail(db, user, identity), identity);
}

function nameFromEmail({ email, isPrivateRelay }: VerifiedProviderIdentity): string | null {
  if (!email || isPrivateRelay) return null;
  const words = (email.split('@')[0] ?? '').replace(/[._-]+/g, ' ').trim();
  return nameOrNull(words.replace(/\b\w/g, (letter) => letter.toUpperCase()));
}

async function createProviderUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow> {
  const displayName =
    identity.displayName ?? joinNames(identity.firstName, identity.lastName) ?? nameFromEmail(identity) ?? 'Kelumi Member';
  const [firstWord, otherWords] = splitFullName(displayName);
  return db.createUserWithIdentity(
    {
      id: newId('usr'),
      username: await generateUniqueKelumiHandle(db, identity),
      email: identity.email,
      email_verified: identity.email && identity.emailVerified ? 1 : 0,
      display_name: displayName,
      first_name: identity.firstName ?? firstWord,
      last_name: identity.lastName ?? otherWords,
      avatar_url: identity.avatarUrl,
      bio: 'A legend has arrived',
      location: 'Lagos, Nigeria',
      account_type: 'personal',
    },
    { ...newLink(identity), profileName: displayName },
  );
}

/** The account that a verified identity signs in to: its own, the signed-in one, the owner of its address, or a new one. */
export function resolveOrLinkProviderUser(
  db: KelumiDatabase,
  identity: VerifiedProviderIdentity,
  signedInUserId?: string | null,
): Promise<ResolvedAccount> {
  return retryWhenOvertaken(async () => {
    const linked = await findLinkedUser(db, identity);
    if (linked) {
      const user = await fillEmail(db, await fillAvatar(db, linked, identity), identity);
      return { user, isNewUser: !hasCompletedOnboarding(user) };
    }
    const signedIn = signedInUserId ? await db.findUserById(signedInUserId) : null;
    if (signedIn) return { user: await linkSignedInUser(db, signedIn, identity), isNewUser: false };
    const owner = await linkEmailOwner(db, identity);
    if (owner) return { user: await fillAvatar(db, owner, identity), isNewUser: false };
    return { user: await createProviderUser(db, identity), isNewUser: true };
  });
}
