import type { ProviderName } from '../../../server/data/providers.ts';
import type { Route } from '../../router.ts';
import { authorizeUrl } from './providerAuthorize.ts';
import { providerCallback } from './providerCallback.ts';
import { credentialSignIn } from './providerCredential.ts';
import { exchangeHandoff, prepareRegistration } from './providerHandoffs.ts';

const routesOf = (provider: ProviderName): Route[] => [
  ['GET', `/${provider}/url`, (call) => authorizeUrl(call, provider)],
  ['GET|POST', `/${provider}/callback`, (call) => providerCallback(call, provider)],
  ['POST', `/${provider}`, (call) => credentialSignIn(call, provider)],
];

/** Sign-in through Google and Apple. */
export const providerRoutes: Route[] = [
  ...routesOf('google'),
  ...routesOf('apple'),
  ['POST', '/oauth-registration/prepare', prepareRegistration],
  ['POST', '/oauth-handoff/exchange', exchangeHandoff],
];
