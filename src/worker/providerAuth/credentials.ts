import type { ProviderName } from '../../server/data/providers.ts';
import type { Settings } from '../env.ts';
import { resolveJwtSecret } from '../session.ts';
import { verifyAppleCredential } from './apple.ts';
import { verifyGoogleCredential } from './google.ts';
import type { VerifiedProviderIdentity } from './identity.ts';
import { derivePkceCodeVerifier, type OAuthStateClaims } from './state.ts';

export interface SentCredential {
  idToken: string;
  code: string;
  redirectUri?: string;
  codeVerifier?: string;
  nonce?: string;
  /** The user's name, which Apple sends next to the token. */
  user?: unknown;
}

/** Verifies the credential and returns its identity. Values from a verified OAuth state override those the client sent. */
export async function verifyProviderCredential(
  provider: ProviderName,
  sent: SentCredential,
  state: OAuthStateClaims | null,
  env: Settings,
): Promise<VerifiedProviderIdentity> {
  const { idToken, code, user } = sent;
  const redirectUri = state?.redirectUri ?? sent.redirectUri;
  if (provider === 'apple') return verifyAppleCredential({ idToken, code, redirectUri, expectedNonce: state?.nonce, user }, env);
  const codeVerifier = state
    ? await derivePkceCodeVerifier(state.stateId, state.nonce, resolveJwtSecret(env), env.PKCE_LABEL)
    : sent.codeVerifier;
  return verifyGoogleCredential({ idToken, code, redirectUri, codeVerifier, expectedNonce: state?.nonce ?? sent.nonce }, env);
}
