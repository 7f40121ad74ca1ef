import type { ProviderName } from '../../../server/data/providers.ts';
import { failingAs } from '../../failingAs.ts';
import type { Route } from '../../router.ts';
import { authorizeUrl } from './providerAuthorize.ts';
import { providerCallback } from './providerCallback.ts';
import { credentialSignIn } from './providerCredential.ts';
import { exchangeHandoff, prepareRegistration } from './providerHandoffs.ts';

const routesOf = (provider: ProviderName): Route[] => [
  ['GET', `/${provider}/url`, (call) => authorizeUrl(call, provider)],
  ['GET|POST', `/${provider}/callback`, (call) => providerCallback(call, provider)],
  [
    'POST',
    `/${provider}`,
    failingAs('INTERNAL_ERROR', `Failed to verify ${provider} authentication.`, (call) => credentialSignIn(call, provider)),
  ],
];

/** Sign-in through Google and Apple. */
export const providerRoutes: Route[] = [
  ...routesOf('google'),
  ...routesOf('apple'),
  ['POST', '/oauth-registration/prepare', failingAs('INTERNAL_ERROR', 'Could not prepare provider registration.', prepareRegistration)],
  ['POST', '/oauth-handoff/exchange', failingAs('INTERNAL_ERROR', 'Failed to restore the authenticated session.', exchangeHandoff)],
];
