import type { ProviderName } from '../../../server/data/providers.ts';
import type { AuthUser } from '../../../shared/wire/auth.ts';
import type { RouteEnv } from '../../env.ts';
import { appOrigin } from '../../origin.ts';
import { resolveAllowedOpenerOrigin } from '../../providerAuth/origins.ts';

/** How a sign-in through the browser ended, as the page tells it to whoever opened it. */
export interface SignInOutcome {
  /** False when the answer may still wait in the address's fragment, which only the page can read. */
  handled?: false;
  success: boolean;
  cancelled?: boolean;
  error?: string | null;
  errorCode?: 'ACCOUNT_ALREADY_EXISTS' | 'ACCOUNT_NOT_FOUND';
  oauthRoute?: 'register';
  data?: { token: string; user: AuthUser; isNewUser: boolean; provider: ProviderName; handoffCode: string };
}

const CANCELLATIONS = ['access_denied', 'user_cancelled_authorize', 'popup_closed_by_user'];
const NOT_COMPLETED = 'Authentication could not be completed.';

/** The outcome when the provider itself reports an error. */
export function providerErrorOutcome(error: string): SignInOutcome {
  const cancelled = CANCELLATIONS.includes(error);
  return { success: false, cancelled, error: cancelled ? null : NOT_COMPLETED };
}

/** A value as script text that cannot end the script element around it. */
const forScript = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');

// Runs in the browser as it stands. Without an opener the whole window made the trip and goes back to the app.
const SCRIPT = `(({ result, target, app, notCompleted }) => {
  const fragment = new URLSearchParams(location.hash.slice(1));
  if (!result.handled && location.hash.length > 1) {
    const error = fragment.get('error');
    const answer = { id_token: fragment.get('id_token'), state: fragment.get('state') };
    if (error) {
      const cancelled = error === 'access_denied';
      result = { handled: true, type: result.type, provider: result.provider, success: false, cancelled, error: cancelled ? null : notCompleted };
    } else if (answer.id_token && answer.state) {
      const form = document.createElement('form');
      form.method = 'POST';
      form.action = location.pathname;
      for (const [name, value] of Object.entries(answer)) {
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
    location.replace(app + '/register?' + query({ oauth_handoff: handoffCode, provider, oauth_onboarding: isNewUser && '1', oauth_route: 'register' }));
  } else {
    const oauth_route = result.oauthRoute === 'register' && 'register';
    location.replace(app + '/?' + query({ oauth_error: result.errorCode || 'OAUTH_FAILED', oauth_message: result.error || notCompleted, oauth_route }));
  }
})`;

/** The page that ends a sign-in through the browser. It holds a session token, so no cache may keep it. */
export function buildPopupHtml(provider: ProviderName, outcome: SignInOutcome, targetOrigin: string | undefined, env: RouteEnv): Response {
  const { handled = true, ...rest } = outcome;
  const values = {
    result: { handled, type: 'KELUMI_OAUTH_RESULT', provider, ...rest },
    target: resolveAllowedOpenerOrigin(targetOrigin, env),
    app: appOrigin(env),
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
