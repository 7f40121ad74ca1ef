/*
 * Turns the worker's settings into what a provider sign-in needs: display labels, endpoint URLs
 * with built-in defaults, and lists of allowed audiences. Single values pass through a helper that
 * trims them and treats a blank as unset, so a blank override falls back to the default.
 * Comma-separated values pass through a second helper that drops empty items. Nothing is cached:
 * each call reads the settings it is given.
 */
import type { ProviderName } from '../../server/data/providers.ts';
import type { Settings } from '../env.ts';

export const PROVIDER_LABELS: Record<ProviderName, string> = { google: 'Google', apple: 'Apple' };

/** Returns the first non-blank setting, trimmed, or the empty string. */
export function firstSetting(env: Settings, ...names: (keyof Settings)[]): string {
  for (const name of names) {
    const value = env[name]?.trim();
    // A value of only spaces is empty after trimming, so the search moves on to the next name.
    if (value) return value;
  }
  return '';
}

/**
 * `flatMap` flattens the empty array away, so blank items vanish: "a, ,b," gives ["a", "b"].
 */
const list = (value: string): string[] => value.split(',').flatMap((item) => item.trim() || []);

export interface ProviderEndpoints {
  authorizationUrl: string;
  tokenUrl: string;
  keysUrl: string;
  issuers: string[];
}

/** A provider's endpoints. The settings that override them exist for tests. */
export function providerEndpoints(provider: ProviderName, env: Settings): ProviderEndpoints {
  if (provider === 'google')
    return {
      authorizationUrl: firstSetting(env, 'GOOGLE_AUTHORIZATION_URL') || 'https://accounts.google.com/o/oauth2/v2/auth',
      tokenUrl: firstSetting(env, 'GOOGLE_TOKEN_URL') || 'https://oauth2.googleapis.com/token',
      keysUrl: firstSetting(env, 'GOOGLE_KEYS_URL') || 'https://www.googleapis.com/oauth2/v3/certs',
      issuers: list(firstSetting(env, 'GOOGLE_ISSUERS') || 'accounts.google.com,https://accounts.google.com'),
    };
  // Unlike Google's, this issuer is not split at commas: the whole setting is one issuer.
  return {
    authorizationUrl: firstSetting(env, 'APPLE_AUTHORIZATION_URL') || 'https://appleid.apple.com/auth/authorize',
    tokenUrl: firstSetting(env, 'APPLE_TOKEN_URL') || 'https://appleid.apple.com/auth/token',
    keysUrl: firstSetting(env, 'APPLE_KEYS_URL') || 'https://appleid.apple.com/auth/keys',
    issuers: [firstSetting(env, 'APPLE_ISSUER') || 'https://appleid.apple.com'],
  };
}

/**
 * The `Set` keeps first occurrences, so an id that appears under two settings is listed once, in
 * the order of the names.
 */
const audiences = (env: Settings, names: (keyof Settings)[]): string[] => [...new Set(names.flatMap((name) => list(env[name] ?? '')))];

export const getGoogleAllowedAudiences = (env: Settings): string[] =>
  audiences(env, [
    'GOOGLE_CLIENT_ID',
    'GOOGLE_WEB_CLIENT_ID',
    'GOOGLE_ANDROID_CLIENT_ID',
    'GOOGLE_IOS_CLIENT_ID',
    'VITE_GOOGLE_WEB_CLIENT_ID',
  ]);

export const getAppleAllowedAudiences = (env: Settings): string[] =>
  audiences(env, ['APPLE_CLIENT_ID', 'APPLE_SERVICES_ID', 'APPLE_BUNDLE_ID']);
