/*
 * Finishes a browser sign-in when the provider sends the user back. The parameters are collected
 * from the query or body, the signed state is verified, and the credential is turned into an
 * identity. That identity then leads to a session, a question about existing accounts, or an
 * error. Each outcome becomes an HTML page, addressed to the origin recorded in the state. With
 * Google's fragment flow the callback runs twice: first as a bare GET, then as a POST that the
 * page itself submits.
 */
import { encryptJson } from '../../../server/crypto.ts';
import { generateOAuthHandoffCode, hashOAuthHandoffCode, type ProviderName } from '../../../server/data/providers.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import { parseJson } from '../../../server/values.ts';
import { boundedJson, boundedText, MAX_FIELD_LENGTH } from '../../fieldLimits.ts';
import { withDefaultAppUrl } from '../../origin.ts';
import {
  findExistingProviderUser,
  hasCompletedOnboarding,
  linkProof,
  listUnconfirmedAccounts,
  resolveOrLinkProviderUser,
} from '../../providerAuth/accounts.ts';
import { verifyProviderCredential } from '../../providerAuth/credentials.ts';
import type { VerifiedProviderIdentity } from '../../providerAuth/identity.ts';
import { PROVIDER_LABELS } from '../../providerAuth/settings.ts';
import { type OAuthStateClaims, verifyOAuthState } from '../../providerAuth/state.ts';
import { readBodyText } from '../../requestBody.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { startRegistration } from './providerHandoffs.ts';
import { buildPopupHtml, providerErrorOutcome, type SignInOutcome } from './providerResultPage.ts';

const HANDOFF_TTL_MS = 300_000;
/** Percent-encoding hides brackets from the general body check, and the `user` field is parsed as JSON. */
const MAX_FORM_LENGTH = 2 * MAX_FIELD_LENGTH;
const MISSING_RESPONSE: SignInOutcome = { success: false, error: 'Missing authorization response from provider.' };

/**
 * This list drives both the type and the loops below, so a parameter that is not named here is
 * dropped.
 */
const FIELDS = ['code', 'id_token', 'state', 'error', 'user'] as const;
type CallbackParams = Record<(typeof FIELDS)[number], string>;

/** Reads the provider's parameters from the query string, overridden by a form or JSON body. */
async function readCallbackParams({ request, url }: Call): Promise<CallbackParams> {
  const params = Object.fromEntries(FIELDS.map((name) => [name, url.searchParams.get(name) ?? ''])) as CallbackParams;
  const type = request.headers.get('Content-Type') ?? '';
  if (request.method.toUpperCase() !== 'POST') return params;
  if (type.includes('application/x-www-form-urlencoded')) {
    const form = new URLSearchParams(boundedText(await readBodyText(request), MAX_FORM_LENGTH));
    // An empty form value does not replace one from the query. In the JSON branch below it does,
    // because only null or undefined falls back there.
    for (const name of FIELDS) params[name] = form.get(name) || params[name];
  } else if (type.includes('application/json')) {
    const body = (await readObject(request)) ?? {};
    // A user sent as an object is turned back into JSON text, since completeSignIn parses this
    // field for every kind of request.
    const user = typeof body.user === 'object' ? boundedJson(body.user) : body.user;
    const sent = { ...body, id_token: body.id_token ?? body.idToken, user };
    for (const name of FIELDS) params[name] = boundedText(sent[name as keyof typeof sent] ?? params[name]);
  }
  return params;
}

/** Creates a session, plus a hand-off code for full-page redirects, which have no opener to post the token to. */
async function signIn(call: Call, identity: VerifiedProviderIdentity, user: UserRow, isNewUser: boolean): Promise<SignInOutcome> {
  const { env, db, request } = call;
  const { provider } = identity;
  const secret = resolveJwtSecret(env);
  const token = await issueAuthSession(db, user, secret, request, linkProof(identity));
  // The plain code goes only into the outcome. The database gets its hash, by which
  // exchangeHandoff finds the row again, and the token encrypted with the JWT secret.
  const handoffCode = generateOAuthHandoffCode();
  await db.createOAuthHandoff({
    id: newId('oauth'),
    codeHash: await hashOAuthHandoffCode(handoffCode, env.HANDOFF_HASH_PREFIX),
    token: await encryptJson(token, secret),
    userId: user.id,
    isNewUser,
    expiresAt: Date.now() + HANDOFF_TTL_MS,
  });
  return { success: true, data: { token, user: formatAuthUser(user, call), isNewUser, provider, handoffCode } };
}

/**
 * Decides what a verified state and credential lead to. The order matters: an existing link is
 * looked up first, then accounts that may belong to the same person, and only a register intent
 * with neither of these reaches account creation.
 */
async function completeSignIn(call: Call, provider: ProviderName, params: CallbackParams, state: OAuthStateClaims): Promise<SignInOutcome> {
  if (!params.code && !params.id_token) return MISSING_RESPONSE;
  // Text that does not parse becomes null, so a malformed user field does not end the sign-in at
  // this point.
  const sent = { idToken: params.id_token, code: params.code, user: parseJson(params.user, null) };
  const identity = await verifyProviderCredential(provider, sent, state, call.env);
  const existing = await findExistingProviderUser(call.db, identity);
  const label = PROVIDER_LABELS[provider];
  if (existing) {
    const completed = hasCompletedOnboarding(existing);
    // An account that never finished onboarding is let in even with a register intent, and is
    // reported as new so that the app can resume the sign-up. Only a completed account makes
    // "register" an error.
    if (state.intent !== 'register' || !completed) return signIn(call, identity, existing, !completed);
    const error = `A Kelumi account already exists for this ${label} account. Please sign in instead.`;
    return { success: false, error, errorCode: 'ACCOUNT_ALREADY_EXISTS', oauthRoute: 'register' };
  }
  // This comes before the intent check, so someone who chose login is also asked about a matching
  // account instead of being told that none was found.
  const accounts = await listUnconfirmedAccounts(call.db, identity);
  // The app asks whether one of them is the user's own, before anything is created.
  if (accounts.length > 0)
    return { type: 'KELUMI_OAUTH_REGISTRATION', success: false, data: await startRegistration(call, identity, accounts) };
  if (state.intent !== 'register') {
    const error = `No Kelumi account was found with this ${label} account. Please register first.`;
    return { success: false, error, errorCode: 'ACCOUNT_NOT_FOUND' };
  }
  const { user, isNewUser } = await resolveOrLinkProviderUser(call.db, identity);
  return signIn(call, identity, user, isNewUser);
}

/** The provider's redirect target. Success or failure, it returns an HTML page that passes the result to the app. */
export async function providerCallback(original: Call, provider: ProviderName): Promise<Response> {
  const call: Call = { ...original, env: withDefaultAppUrl(original.env, original.url) };
  const { request, url, env } = call;
  const secret = resolveJwtSecret(env);
  // The origin that started the sign-in, once its state is verified.
  let target: string | undefined;
  // The closure reads target when it is called, so pages built after readState use the verified
  // origin. Before that, target is undefined and buildPopupHtml resolves the origin without it.
  const page = (outcome: SignInOutcome) => buildPopupHtml(provider, outcome, target, env);
  try {
    const params = await readCallbackParams(call);
    const readState = async () => {
      const state = await verifyOAuthState(params.state, provider, secret, url.origin, env);
      target = state.openerOrigin;
      return state;
    };
    if (params.error) {
      // Here the state serves only to find the target. If it cannot be verified, the failure is
      // ignored, so that the user still sees the outcome of the provider's error.
      await readState().catch(() => null);
      return page(providerErrorOutcome(params.error));
    }
    // Browsers do not send the URL fragment to the server, so a GET with no parameters may be
    // Google's fragment flow. With handled set to false, the page's script looks for id_token and
    // state in the fragment and posts them back to this same path.
    if (request.method.toUpperCase() === 'GET' && !params.code && !params.id_token && !params.state)
      return page({ ...MISSING_RESPONSE, handled: false });
    const state = await readState();
    // The nonce comes from the verified state, so the app can match the result to the sign-in that
    // it started. It is added last, to successes and refusals alike.
    return page({ ...(await completeSignIn(call, provider, params, state)), nonce: state.nonce });
  } catch (error) {
    // An HttpError is an expected refusal and is not logged. Anything else is logged, and still
    // ends in a page rather than a failed request.
    if (!(error instanceof HttpError)) console.error(`[KELUMI] ${provider} sign-in failed:`, error);
    const message = (error instanceof Error && error.message) || 'Provider authentication failed.';
    // Only this code is passed on. For other errors it stays undefined, and a full-page redirect
    // then reports the general OAUTH_FAILED.
    const errorCode = error instanceof HttpError && error.code === 'ACCOUNT_LINK_VERIFICATION_REQUIRED' ? error.code : undefined;
    return page({ success: false, error: message, errorCode, oauthRoute: 'register' });
  }
}
