import type { ProviderName } from '../../../server/data/providers.ts';
import type { AuthUser } from '../../../shared/wire/auth.ts';
import type { RouteEnv } from '../../env.ts';
import { resolveAllowedOpenerOrigin } from '../../providerAuth/origins.ts';
import type { ProviderRegistration } from './providerHandoffs.ts';

/** The result of a browser sign-in, as posted to the opener window. */
export interface SignInOutcome {
  /** Set if the identity has no account yet, and the app has to ask the user before it gets one. */
  type?: 'KELUMI_OAUTH_REGISTRATION';
  /** False when the provider's response may be in the URL fragment, which only the page can read. */
  handled?: false;
  success: boolean;
  cancelled?: boolean;
  error?: string | null;
  errorCode?: 'ACCOUNT_ALREADY_EXISTS' | 'ACCOUNT_NOT_FOUND' | 'ACCOUNT_LINK_VERIFICATION_REQUIRED';
  oauthRoute?: 'register';
  /** The nonce of the authorize URL. The app accepts only the result of a sign-in that its own browser started. */
  nonce?: string;
  data?: { token: string; user: AuthUser; isNewUser: boolean; provider: ProviderName; handoffCode: string } | ProviderRegistration;
}

const CANCELLATIONS = ['access_denied', 'user_cancelled_authorize', 'popup_closed_by_user'];
const NOT_COMPLETED = 'Authentication could not be completed.';

export function providerErrorOutcome(error: string): SignInOutcome {
  const cancelled = CANCELLATIONS.includes(error);
  return { success: false, cancelled, error: cancelled ? null : NOT_COMPLETED };
}

/** Serialises a value for an inline script, escaping "<" so that it cannot close the element. */
const forScript = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');

// Sent to the browser verbatim. Without an opener this was a full-page redirect, so it returns to the app.
const SCRIPT = `(({ result, target, notCompleted }) => {
  const fragment = new URLSearchParams(location.hash.slice(1));
  if (!result.handled && location.hash.length > 1) {
    const error = fragment.get('error');
    const fields = { id_token: fragment.get('id_token'), state: fragment.get('state') };
    if (error) {
      const cancelled = error === 'access_denied';
      result = { handled: true, type: result.type, provider: result.provider, success: false, cancelled, error: cancelled ? null : notCompleted };
    } else if (fields.id_token && fields.state) {
      const form = document.createElement('form');
      form.method = 'POST';
      form.action = location.pathname;
      for (const [name, value] of Object.entries(fields)) {
        const field = document.createElement('input');
        Object.assign(field, { type: 'hidden', name, value });
        form.append(field);
      }
      document.body.append(form);
      form.submit();
      return;
    }
  }
  if (window.opener) {
    window.opener.postMessage(result, target);
    window.close();
    return;
  }
  const query = (values) => Object.entries(values).filter(([, value]) => value).map(([key, value]) => key + '=' + encodeURIComponent(value)).join('&');
  if (result.success) {
    const { handoffCode, provider, isNewUser } = result.data;
    location.replace(target + '/register?' + query({ oauth_handoff: handoffCode, provider, oauth_onboarding: isNewUser && '1', oauth_route: 'register', oauth_nonce: result.nonce }));
  } else if (result.data) {
    location.replace(target + '/?' + query({ oauth_registration: result.data.registrationHandoffCode, oauth_nonce: result.nonce }));
  } else {
    const oauth_route = result.oauthRoute === 'register' && 'register';
    const oauth_error = result.errorCode || (result.cancelled ? 'OAUTH_CANCELLED' : 'OAUTH_FAILED');
    location.replace(target + '/?' + query({ oauth_error, oauth_message: result.error || notCompleted, oauth_route }));
  }
})`;

/** The final page of a browser sign-in. It contains a session token, so it must not be cached. */
export function buildPopupHtml(provider: ProviderName, outcome: SignInOutcome, targetOrigin: string | undefined, env: RouteEnv): Response {
  const { handled = true, ...rest } = outcome;
  const values = {
    result: { handled, type: 'KELUMI_OAUTH_RESULT', provider, ...rest },
    target: resolveAllowedOpenerOrigin(targetOrigin, env),
    notCompleted: NOT_COMPLETED,
  };
  const html = `<!doctype html>
<html lang="en">
<head><meta charset="utf-8"><meta name="color-scheme" content="dark"><title>Kelumi Authentication</title></head>
<body><script>${SCRIPT}(${forScript(values)});</script></body>
</html>
`;
  return new Response(html, { headers: { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' } });
}
