/*
 * Builds the route table for provider sign-in: one group of routes generated per provider,
 * followed by two shared routes that take a registration or handoff code. The provider name is
 * bound here, so a handler receives it as an argument and never has to read it from the path.
 */
import type { ProviderName } from '../../../server/data/providers.ts';
import type { Route } from '../../router.ts';
import { authorizeUrl } from './providerAuthorize.ts';
import { providerCallback } from './providerCallback.ts';
import { credentialSignIn } from './providerCredential.ts';
import { exchangeHandoff, prepareRegistration } from './providerHandoffs.ts';
import { withInternalError } from './withInternalError.ts';

/**
 * The callback takes both methods because the answer can arrive in a query string or as a posted
 * form.
 */
const routesOf = (provider: ProviderName): Route[] => [
  ['GET', `/${provider}/url`, (call) => authorizeUrl(call, provider)],
  ['GET|POST', `/${provider}/callback`, (call) => providerCallback(call, provider)],
  ['POST', `/${provider}`, withInternalError(`Failed to verify ${provider} authentication.`, (call) => credentialSignIn(call, provider))],
];

export const providerRoutes: Route[] = [
  ...routesOf('google'),
  ...routesOf('apple'),
  ['POST', '/oauth-registration/prepare', withInternalError('Could not prepare provider registration.', prepareRegistration)],
  ['POST', '/oauth-handoff/exchange', withInternalError('Failed to restore the authenticated session.', exchangeHandoff)],
];
