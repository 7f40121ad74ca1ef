import { uniqueFailure } from '../../server/data/connection.ts';
import type { SignInProof } from '../../server/data/signInProof.ts';
import type { UserRow } from '../../server/data/users.ts';
import type { KelumiDatabase } from '../../server/db.ts';
import { OWNER_KEY_SQL, ownerKey } from '../../server/emailAddress.ts';
import { newId } from '../../server/ids.ts';
import { PROFILE_FIELDS } from '../../shared/profileFields.ts';
import { isFreeName } from '../names.ts';
import { needsCurrentPassword, wrongPassword } from '../passwords.ts';
import { ProviderAuthError } from '../router.ts';
import { generateUniqueKelumiHandle } from './handles.ts';
import { joinNames, nameOrNull, splitFullName, toStored, type VerifiedProviderIdentity } from './identity.ts';

export interface ResolvedAccount {
  user: UserRow;
  isNewUser: boolean;
}

export const hasCompletedOnboarding = (user: UserRow): boolean => !!(user.mood?.trim() || user.interests?.trim());

/** Stores that a new user has questions to answer, so that a reload asks them again. */
const startOnboarding = async (db: KelumiDatabase, user: UserRow): Promise<UserRow> =>
  user.onboarding_status || hasCompletedOnboarding(user) ? user : db.updateOnboardingState(user.id, 'mood');

/** Thrown when a password reset or a sign-out removed the credential behind a sign-in that was in flight. */
const signInRevoked = () => new ProviderAuthError('This sign-in is no longer valid. Please try again.', 'UNAUTHORIZED', 401);

/** The proof for `issueAuthSession`: the identity must still be linked when the session is stored. */
export const linkProof = ({ provider, subject }: VerifiedProviderIdentity) => ({
  providerLink: { provider, subject: subject.trim() },
  error: signInRevoked(),
});

async function addLink(db: KelumiDatabase, userId: string, identity: VerifiedProviderIdentity, proof: SignInProof): Promise<void> {
  if (!(await db.linkAuthProviderIdentity({ ...newLink(identity), userId }, proof))) throw signInRevoked();
}

const newLink = (identity: VerifiedProviderIdentity) => ({ ...toStored(identity), id: newId('idp') });

/**
 * Retries after a unique-key error: a parallel request linked the identity, or took the handle or address, after this one
 * checked. The next attempt sees that request's rows.
 */
async function retryOnConflict<T>(resolve: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await resolve();
    } catch (error) {
      if (!uniqueFailure(error) || attempt === 5) throw error;
    }
  }
}

/** Returns the user that the identity is already linked to, and refreshes the link from the provider's data. */
async function findLinkedUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  const link = await db.findAuthProviderIdentity(identity.provider, identity.subject);
  const user = link && (await db.findUserById(link.user_id));
  if (!user) return null;
  // The link's verified flag is never cleared, and a password reset trusts it, so an unverified address must not inherit it.
  const email = link.email_verified === 1 && !identity.emailVerified ? null : identity.email;
  const refreshed = await db.upsertAuthProviderIdentity({ ...newLink({ ...identity, email }), userId: user.id }, linkProof(identity));
  if (!refreshed) throw signInRevoked();
  return startOnboarding(db, user);
}

/**
 * Links the identity to the user who has verified the same e-mail address. An account that only typed it may be a stranger's,
 * waiting for its owner to sign in, so it is ignored.
 */
async function linkEmailOwner(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  const owner = identity.email ? await db.findEmailOwner(identity.email) : null;
  if (!owner?.email) return null;
  if (!identity.emailVerified)
    throw new ProviderAuthError(
      'A Kelumi account with this email already exists. Please sign in to your existing account and verify your email to link this sign-in method.',
      'ACCOUNT_LINK_VERIFICATION_REQUIRED',
      409,
    );
  await addLink(db, owner.id, identity, { verifiedEmail: owner.email });
  return owner;
}

export function findExistingProviderUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow | null> {
  return retryOnConflict(async () => (await findLinkedUser(db, identity)) ?? (await linkEmailOwner(db, identity)));
}

/** Strangers can type the address too, so the list is short. */
const MAX_UNCONFIRMED = 5;

/**
 * The handles of accounts that have typed the identity's address without verifying it. Its owner may have forgotten one of
 * them, and can add the identity to it with its password.
 */
export async function listUnconfirmedAccounts(
  db: KelumiDatabase,
  { email, emailVerified }: Pick<VerifiedProviderIdentity, 'email' | 'emailVerified'>,
): Promise<string[]> {
  if (!email || !emailVerified) return [];
  const users = await db.list<{ username: string }>(
    `SELECT username FROM users WHERE ${OWNER_KEY_SQL} = ? AND email_verified = 0 AND password_hash IS NOT NULL
     ORDER BY COALESCE(email_changed_at, created_at), rowid LIMIT ?`,
    ownerKey(email),
    MAX_UNCONFIRMED,
  );
  return users.map(({ username }) => username);
}

async function fillAvatar(db: KelumiDatabase, user: UserRow, identity: VerifiedProviderIdentity): Promise<UserRow> {
  return user.avatar_url || !identity.avatarUrl ? user : db.updateUserProfile(user.id, { avatar_url: identity.avatarUrl });
}

/**
 * Copies the provider's verified address to an account that has none or has only typed the same one, unless another account
 * owns it.
 */
async function fillEmail(db: KelumiDatabase, user: UserRow, { email, emailVerified }: VerifiedProviderIdentity): Promise<UserRow> {
  if (!email || !emailVerified) return user;
  const isMissing = !user.email || (ownerKey(user.email) === ownerKey(email) && user.email_verified !== 1);
  if (!isMissing || (await db.findEmailOwner(email))) return user;
  return (await db.markContactVerified(user.id, 'email', user.email || email, user)) ?? user;
}

/** A link outlives a new password, so a session is not enough to add one to an account that has a password. */
async function linkSignedInUser(
  db: KelumiDatabase,
  user: UserRow,
  identity: VerifiedProviderIdentity,
  proof: SignInProof,
): Promise<UserRow> {
  if (needsCurrentPassword(user) && !proof.passwordHash) throw wrongPassword('Please enter your current password.');
  const owner = identity.email ? await db.findEmailOwner(identity.email) : null;
  if (owner && owner.id !== user.id)
    throw new ProviderAuthError('This provider email is already associated with another Kelumi account.', 'EMAIL_TAKEN', 409);
  await addLink(db, user.id, identity, proof);
  return fillAvatar(db, await fillEmail(db, user, identity), identity);
}

function nameFromEmail({ email, isPrivateRelay }: VerifiedProviderIdentity): string | null {
  if (!email || isPrivateRelay) return null;
  const words = (email.split('@')[0] ?? '').replace(/[._-]+/g, ' ').trim();
  return nameOrNull(words.replace(/\b\w/g, (letter) => letter.toUpperCase()));
}

async function createProviderUser(db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<UserRow> {
  const names = [identity.displayName, joinNames(identity.firstName, identity.lastName), nameFromEmail(identity)];
  const displayName = names.find((name) => name && isFreeName(name)) ?? 'Kelumi Member';
  const [firstWord, otherWords] = splitFullName(displayName);
  const user = await db.createUserWithIdentity(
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
      location: PROFILE_FIELDS.location.fallback,
      account_type: 'personal',
    },
    newLink({ ...identity, displayName }),
  );
  return startOnboarding(db, user);
}

/** Resolves an identity to, in this order: its linked user, the signed-in user, the owner of its address, or a new user. */
export function resolveOrLinkProviderUser(
  db: KelumiDatabase,
  identity: VerifiedProviderIdentity,
  signedInUserId?: string | null,
  proof: SignInProof = {},
): Promise<ResolvedAccount> {
  return retryOnConflict(async () => {
    const linked = await findLinkedUser(db, identity);
    if (linked) {
      const user = await fillEmail(db, await fillAvatar(db, linked, identity), identity);
      return { user, isNewUser: !hasCompletedOnboarding(user) };
    }
    const signedIn = signedInUserId ? await db.findUserById(signedInUserId) : null;
    if (signedIn) return { user: await linkSignedInUser(db, signedIn, identity, proof), isNewUser: false };
    const owner = await linkEmailOwner(db, identity);
    if (owner) return { user: await fillAvatar(db, owner, identity), isNewUser: false };
    return { user: await createProviderUser(db, identity), isNewUser: true };
  });
}
