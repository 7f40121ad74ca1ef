import { generateOAuthHandoffCode, hashOAuthHandoffCode, type ProviderName } from '../../../server/data/providers.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import { asText, parseJson } from '../../../server/values.ts';
import { encryptMailPayload } from '../../../services/mailCore.ts';
import { withOwnName } from '../../origin.ts';
import { findExistingProviderUser, hasCompletedOnboarding, resolveOrLinkProviderUser } from '../../providerAuth/accounts.ts';
import { verifyProviderCredential } from '../../providerAuth/credentials.ts';
import { PROVIDER_LABELS } from '../../providerAuth/settings.ts';
import { type OAuthStateClaims, verifyOAuthState } from '../../providerAuth/state.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { buildPopupHtml, providerErrorOutcome, type SignInOutcome } from './providerResultPage.ts';

const HANDOFF_TTL_MS = 300_000;
const NO_ANSWER: SignInOutcome = { success: false, error: 'Missing authorization response from provider.' };

const FIELDS = ['code', 'id_token', 'state', 'error', 'user'] as const;
type Answer = Record<(typeof FIELDS)[number], string>;

/** What the provider sent back: in the address, or in the body of a form or of the page's own post. */
async function readAnswer({ request, url }: Call): Promise<Answer> {
  const answer = Object.fromEntries(FIELDS.map((name) => [name, url.searchParams.get(name) ?? ''])) as Answer;
  const type = request.headers.get('Content-Type') ?? '';
  if (request.method.toUpperCase() !== 'POST') return answer;
  if (type.includes('application/x-www-form-urlencoded')) {
    const form = new URLSearchParams(await request.text());
    for (const name of FIELDS) answer[name] = form.get(name) || answer[name];
  } else if (type.includes('application/json')) {
    const body = (await readObject(request)) ?? {};
    const user = typeof body.user === 'object' ? JSON.stringify(body.user) : asText(body.user);
    const sent = { ...body, id_token: body.id_token ?? body.idToken, user };
    for (const name of FIELDS) answer[name] = asText(sent[name as keyof typeof sent] ?? answer[name]);
  }
  return answer;
}

/** Opens a session, and a hand-off to it for a browser that made the trip in its only window. */
async function signIn({ env, db, request }: Call, provider: ProviderName, user: UserRow, isNewUser: boolean): Promise<SignInOutcome> {
  const secret = resolveJwtSecret(env);
  const token = await issueAuthSession(db, user, secret, request);
  const handoffCode = generateOAuthHandoffCode();
  await db.createOAuthHandoff({
    id: newId('oauth'),
    codeHash: await hashOAuthHandoffCode(handoffCode, env.HANDOFF_HASH_PREFIX),
    token: await encryptMailPayload(token, secret),
    userId: user.id,
    isNewUser,
    expiresAt: Date.now() + HANDOFF_TTL_MS,
  });
  return { success: true, data: { token, user: formatAuthUser(user, env), isNewUser, provider, handoffCode } };
}

async function completeSignIn(call: Call, provider: ProviderName, answer: Answer, state: OAuthStateClaims): Promise<SignInOutcome> {
  if (!answer.code && !answer.id_token) return NO_ANSWER;
  const sent = { idToken: answer.id_token, code: answer.code, user: parseJson(answer.user, null) };
  const identity = await verifyProviderCredential(provider, sent, state, call.env);
  const existing = await findExistingProviderUser(call.db, identity);
  const label = PROVIDER_LABELS[provider];
  if (existing) {
    const completed = hasCompletedOnboarding(existing);
    if (state.intent !== 'register' || !completed) return signIn(call, provider, existing, !completed);
    const error = `An Kelumi account already exists for this ${label} account. Please sign in instead.`;
    return { success: false, error, errorCode: 'ACCOUNT_ALREADY_EXISTS', oauthRoute: 'register' };
  }
  if (state.intent !== 'register') {
    const error = `No Kelumi account was found with this ${label} account. Please register first.`;
    return { success: false, error, errorCode: 'ACCOUNT_NOT_FOUND' };
  }
  const { user, isNewUser } = await resolveOrLinkProviderUser(call.db, identity);
  return signIn(call, provider, user, isNewUser);
}

/** Where the provider sends the person back to. Whatever happened, the answer is a page that carries it to the app. */
export async function providerCallback(given: Call, provider: ProviderName): Promise<Response> {
  const call: Call = { ...given, env: withOwnName(given.env, given.url) };
  const { request, url, env } = call;
  const secret = resolveJwtSecret(env);
  const page = (outcome: SignInOutcome, target?: string) => buildPopupHtml(provider, outcome, target, env);
  try {
    const answer = await readAnswer(call);
    const readState = () => verifyOAuthState(answer.state, provider, secret, url.origin, env);
    if (answer.error) {
      const state = await readState().catch(() => null);
      return page(providerErrorOutcome(answer.error), state?.openerOrigin);
    }
    if (request.method.toUpperCase() === 'GET' && !answer.code && !answer.id_token && !answer.state)
      return page({ ...NO_ANSWER, handled: false });
    const state = await readState();
    return page(await completeSignIn(call, provider, answer, state), state.openerOrigin);
  } catch (error) {
    if (!(error instanceof HttpError)) console.error(`[KELUMI] ${provider} sign-in failed:`, error);
    const message = (error instanceof Error && error.message) || 'Provider authentication failed.';
    return page({ success: false, error: message, oauthRoute: 'register' });
  }
}
