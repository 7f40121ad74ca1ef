/*
 * Sends account requests to the auth routes and feeds the returned user records into the shared
 * auth state. Both sign-up forms go through `createAccount`, which publishes a loading state,
 * makes the request and hands user and token to `adoptSession`; `login` follows the same path.
 * Later changes to an account go through `adoptUpdate` instead, which applies a record only while
 * its user is still signed in. Failures reach callers in two ways: `register`, `login` and
 * `loginWithPasskey` throw, while the sign-up forms and the update calls resolve to a result with
 * `success: false`.
 */
import { bareHandle } from '#/shared/handle.ts';
import type { ProfileFieldName } from '#/shared/profileFields.ts';
import type { AuthUser, ONBOARDING_STEPS } from '#/shared/wire/auth.ts';
import { apiClient, type Envelope } from '../api/apiClient.ts';
import { ApiFailure } from '../api/readData.ts';
import { upload } from '../api/uploads.ts';
import { failureText } from '../lib/index.ts';
import { adoptSession, adoptUpdate, markOnboarding } from './authSession.ts';
import { getAuthState, NO_REGISTRATION, onboardingMark, publish } from './authState.ts';
import { ProgressiveContactManager } from './contactPrompts.ts';
import { celebrationFor } from './phoneCelebration.ts';
import { type Failed, failed, NO_CONNECTION, requireData, settle } from './results.ts';
import { buildLegendBio, normalizeUser } from './userRecord.ts';

export type AccountResult = { success: true; user: AuthUser } | Failed;
export type MessageResult = { success: true; message?: string } | Failed;
export type Gender = 'male' | 'female';

interface SignedIn {
  token: string;
  user: AuthUser;
}

/**
 * Callers may fill either name. If both are set, `phoneNumber` wins, except for the `phone` field
 * that `updateContact` sends.
 */
interface Phone {
  phoneNumber?: string;
  phone?: string;
}

export interface RegistrationDetails extends Phone {
  name: string;
  callName: string;
  mood?: string;
  bio?: string;
  avatarUrl?: string;
  username?: string;
  email?: string;
  password?: string;
  interests?: string[];
  futureDirection?: string[];
  creatorInterests?: string[];
  providerRegistrationCode?: string | null;
  /** YYYY-MM-DD */
  birthDate?: string;
  gender?: Gender;
}

export interface NativeSignUp {
  username: string;
  password: string;
  confirmPassword: string;
  birthDate: string;
  gender: Gender;
}

/** The fields that the profile route accepts. */
export type ProfileChanges = Partial<Pick<AuthUser, 'username' | 'name' | ProfileFieldName>> & { mood?: string; account_type?: string };

/**
 * Also clears the error of the previous attempt. Each attempt must end in another status, through
 * `adoptSession` or `failAttempt`, because `checkSession` does not verify the token while the
 * status is "loading".
 */
const startAttempt = () => publish({ status: 'loading', error: null });

/** After these errors, a provider registration can only be started again. */
const REGISTRATION_OVER = ['INVALID_OAUTH_REGISTRATION', 'ACCOUNT_ALREADY_REGISTERED'];

/** Publishes the error without changing who is signed in, and returns its message. */
function failAttempt(failure: unknown, fallback: string): string {
  // `startAttempt` has overwritten the status, so it is rebuilt from `isAuthenticated`. Someone
  // who was signed in before the attempt stays signed in.
  const status = getAuthState().isAuthenticated ? 'authenticated' : 'unauthenticated';
  const error = failureText(failure, fallback);
  const isOver = failure instanceof ApiFailure && REGISTRATION_OVER.includes(failure.code ?? '');
  // Spreading `false` adds nothing, so after other errors the pending provider registration stays
  // available for another try.
  publish({ status, error, ...(isOver && NO_REGISTRATION) });
  return error;
}

const REGISTRATION_FAILED = 'Registration failed';
const NOT_CREATED = "We couldn't create your Kelumi account. Please try again.";

interface Credentials {
  username?: string;
  password?: string;
}

/** The handle of the last registration if its response was lost. */
let unansweredHandle: string | undefined;

/** Registers, or signs in to the account that an earlier attempt created before its response was lost. */
async function requestAccount(body: Credentials): Promise<Envelope<SignedIn>> {
  // Example: the response for `ada` is lost, and `createAccount` remembers the handle. The retry
  // gets `USERNAME_TAKEN`, the login with the same password succeeds, and a record without an
  // onboarding status is accepted because the handle matches `unansweredHandle`.
  const response = await apiClient.post<SignedIn>('/api/auth/register', body);
  const { username: identifier, password } = body;
  // `Object()` turns an absent error into an empty object, so reading `code` does not throw.
  // Without a password there is nothing to try a login with.
  if (Object(response.error).code !== 'USERNAME_TAKEN' || !password) return response;
  // The token of this trial login is not stored here. The session is either returned for adoption
  // or ended with its own header.
  const signedIn = await apiClient.post<SignedIn>('/api/auth/login', { identifier, password });
  const { user, token } = signedIn.data ?? {};
  // The password does not fit, so the name belongs to someone else and the caller gets the
  // original `USERNAME_TAKEN` answer, not a login error.
  if (!user) return response;
  // The full form creates accounts without an onboarding status.
  if (user.onboardingStatus === 'in_progress' || (!user.onboardingStatus && identifier === unansweredHandle)) return signedIn;
  // Signing up would overwrite the profile of an account that is in use.
  await apiClient.post('/api/auth/logout', undefined, { Authorization: `Bearer ${token}` });
  // The login worked, but the form still has to report that the name is taken.
  return response;
}

/** Creates an account, signs in to it and marks its onboarding as pending. */
async function createAccount(body: Credentials, log: string, adopt: (user: AuthUser, token: string) => void): Promise<AccountResult> {
  startAttempt();
  try {
    const response = requireData(await requestAccount(body), REGISTRATION_FAILED, 'token', 'user');
    const user = normalizeUser(response.user);
    // Written before `adopt` publishes the new state, so that a listener reading the mark already
    // finds it.
    onboardingMark.write('1');
    adopt(user, response.token);
    return { success: true, user };
  } catch (error) {
    console.error(log, error);
    failAttempt(error, NOT_CREATED);
    const failure = failed(error, NOT_CREATED);
    // An error code shows that the server answered, so no account can be waiting under this
    // handle. Without a code the account may exist, and `requestAccount` needs the handle on the
    // next try.
    unansweredHandle = failure.errorCode ? undefined : body.username;
    return failure;
  }
}

export async function registerWithWumble(details: RegistrationDetails): Promise<AccountResult & { isOffline?: false }> {
  // Fields that need cleaning or another name in the request are taken out here. The rest, such as
  // `username` and `password`, pass through `others` unchanged, so a new field must already have
  // the name that the server expects.
  const { name, callName, bio, avatarUrl, phoneNumber, phone, birthDate, ...others } = details;
  const body = {
    ...others,
    name: name.trim(),
    callName: callName.trim(),
    bio: bio || buildLegendBio(details.interests, details.creatorInterests),
    avatar_url: avatarUrl,
    phone_number: phoneNumber || phone,
    birth_date: birthDate,
  };
  // `adoptSession` applies `extraState` last. That matters here because an account from the full
  // form has no onboarding status, from which the flag would otherwise come out as false.
  const result = await createAccount(body, '[AuthService] Registration request failed:', (user, token) =>
    adoptSession(user, {
      token,
      person: 'new',
      extraState: { pendingNativeOnboarding: true, pendingPhoneCelebration: celebrationFor(user, phoneNumber || phone) },
    }),
  );
  return result.success ? result : { ...result, isOffline: false };
}

/** Like `registerWithWumble`, but throws on failure. */
export async function register(details: RegistrationDetails): Promise<AuthUser> {
  const result = await registerWithWumble(details);
  if (!result.success) throw new Error(result.error);
  return result.user;
}

/**
 * Only the handle is trimmed, since spaces can be part of a password. No `person` is given, so the
 * contact prompts hear of the registration only when `updateOnboardingStep` reports completion.
 */
export function registerNative({ username, password, confirmPassword, birthDate, gender }: NativeSignUp): Promise<AccountResult> {
  const body = { username: username.trim(), password, confirmPassword, birth_date: birthDate, gender };
  return createAccount(body, '[AuthService] Native registration failed:', (user, token) =>
    adoptSession(user, { token, extraState: { pendingNativeOnboarding: true } }),
  );
}

interface LoginCredentials {
  identifier: string;
  password: string;
  /** The provider identity to add to the account. */
  providerRegistrationCode?: string;
}

/** Signs in by handle, e-mail address or phone number. Throws an error with a message for the user. */
export async function login(credentials: LoginCredentials): Promise<AuthUser> {
  startAttempt();
  try {
    const response = await apiClient.post<SignedIn>('/api/auth/login', credentials);
    const { token, user: record } = requireData(response, 'Invalid username/email/phone or password.', 'token', 'user');
    const user = normalizeUser(record);
    // Sets or removes the stored mark by this user's own status, so that a mark left by another
    // account does not carry over.
    markOnboarding(user);
    adoptSession(user, { token });
    return user;
  } catch (error) {
    // `failAttempt` publishes the message and also returns it, so the state and the thrown error
    // show the same text.
    throw new Error(failAttempt(error, NO_CONNECTION), { cause: error });
  }
}

/**
 * Publishes no loading state or error itself, unlike `login`; a failure reaches the caller only as
 * an exception.
 */
export async function loginWithPasskey(username: string): Promise<AuthUser> {
  const { passkeyService } = await import('./passkeyService.ts');
  const result = await passkeyService.login(username);
  if (!result.success) throw new Error(result.error);
  const user = normalizeUser(result.user);
  adoptSession(user, { token: result.token });
  return user;
}

export function updateOnboardingStep(step: (typeof ONBOARDING_STEPS)[number]): Promise<AccountResult> {
  const save = async () => {
    const response = await apiClient.put<{ user: AuthUser }>('/api/auth/onboarding', { step });
    const { user: record } = requireData(response, 'Could not save onboarding progress.', 'user');
    // Either field is enough to count as completed.
    const isDone = record.onboardingStatus === 'completed' || record.onboardingStep === 'completed';
    if (isDone) onboardingMark.remove();
    // For a step in between, the adoption stays empty. The pending flags then survive, because
    // `adoptSession` resets them only when the user changes.
    const adoption = isDone
      ? ({ person: 'new', extraState: { pendingNativeOnboarding: false, pendingProviderOnboarding: false } } as const)
      : {};
    return { user: adoptUpdate(record, () => adoption) };
  };
  return settle(save(), 'Network error while saving onboarding progress.');
}

/** Uploads a profile image or video and returns its URL. */
export async function uploadProfileMedia(
  file: Blob,
  fileName: string,
  kind: 'video-avatar' | 'header-video' | 'header-banner',
): Promise<string> {
  // Stays null for videos and for a banner that is a plain `Blob`; those are uploaded as they are.
  let smaller: File | null = null;
  if (kind === 'header-banner' && file instanceof File) {
    const { optimizePhotoForUpload } = await import('../device/photoOptimizer.ts');
    smaller = await optimizePhotoForUpload(file);
  }
  // For `video-avatar` at time 1700000000000 this gives `post_profile_video_avatar_1700000000000_`
  // and up to eight random characters; `slice(2, 10)` skips the leading "0." of the number.
  const postId = `post_profile_${kind.replaceAll('-', '_')}_${Date.now()}_${Math.random().toString(36).slice(2, 10)}`;
  const response = await upload<{ mediaUrl: string }>('/api/posts/upload', smaller ?? file, smaller?.name ?? fileName, {
    postId,
    index: 0,
  });
  return requireData(response, 'Kelumi could not store this profile media.', 'mediaUrl').mediaUrl;
}

/** A public profile by id or handle. Null if it does not exist or the request fails. */
export async function getPublicProfile(idOrHandle: string): Promise<AuthUser | null> {
  const name = bareHandle(idOrHandle);
  // An empty name would request the bare profile route.
  if (!name) return null;
  const response = await apiClient.get<{ user?: AuthUser }>(`/api/auth/profile/${encodeURIComponent(name)}`).catch(() => null);
  return response?.success && response.data?.user ? normalizeUser(response.data.user) : null;
}

export function updateProfile(changes: ProfileChanges): Promise<AccountResult> {
  const save = async () => {
    const response = await apiClient.put<{ user: AuthUser; token?: string }>('/api/auth/profile', changes);
    const { user, token } = requireData(response, 'Could not save your profile changes.', 'user');
    // The token is optional. `adoptSession` stores one only if it is present, so the current token
    // otherwise stays in use.
    return { user: adoptUpdate(user, () => ({ token })) };
  };
  return settle(save(), 'Network error while saving profile.');
}

export function updateContact(
  contact: Phone & { email?: string; password?: string; currentPassword?: string },
  { celebrate = true } = {},
): Promise<AccountResult> {
  const { email, phone, phoneNumber, password, currentPassword } = contact;
  const save = async () => {
    // The number is sent under both names, whichever one the caller filled in.
    const body = { email, phone: phone || phoneNumber, phone_number: phoneNumber || phone, password, currentPassword };
    const response = await apiClient.post<{ user: AuthUser }>('/api/auth/contact', body);
    const { user: record } = requireData(response, 'Could not update contact details.', 'user');
    // With `celebrate` off, the explicit null also clears a celebration that was still pending.
    const user = adoptUpdate(record, (person) => ({
      extraState: { pendingPhoneCelebration: celebrate ? celebrationFor(person, phoneNumber || phone) : null },
    }));
    // Needs both the submitted address and one in the returned record, so a change of phone number
    // alone does not close the e-mail banner.
    if (email && user.email) ProgressiveContactManager.markEmailBannerClosed(user.id, true);
    return { user };
  };
  return settle(save(), 'Network error updating contact details.');
}
