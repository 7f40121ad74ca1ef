// Platform detection and build settings for provider sign-in. An empty setting matches no origin.
import { apiClient, apiOrigin } from '../api/apiClient.ts';

const env = import.meta.env;

/** The origins of the app and the public site, for builds served from elsewhere, such as the phone app. */
const appOrigin: string = env.VITE_APP_ORIGIN ?? '';
const publicSiteOrigin: string = env.VITE_SITE_ORIGIN ?? '';
export const googleWebClientId: string = env.VITE_GOOGLE_WEB_CLIENT_ID ?? '';
const appleClientId: string = env.VITE_APPLE_SERVICES_ID || env.VITE_APPLE_CLIENT_ID || '';

export type Provider = 'google' | 'apple';

/** The providers that this build shows a button for. */
export const offeredProviders: readonly Provider[] = [
  ...(googleWebClientId ? ['google' as const] : []),
  ...(appleClientId ? ['apple' as const] : []),
];

/** The phone app injects its bridge. In a browser the bridge is absent or reports a web platform. */
export const isPhoneApp = (): boolean =>
  (globalThis as { Capacitor?: { isNativePlatform?(): boolean } }).Capacitor?.isNativePlatform?.() === true;

/** Whether provider sign-in uses a full-page redirect. Phones and installed apps block or lose popups. */
export function usesFullPageRedirect(): boolean {
  const isInstalled =
    (navigator as { standalone?: boolean }).standalone === true ||
    ['standalone', 'window-controls-overlay'].some((mode) => matchMedia(`(display-mode: ${mode})`).matches);
  return isInstalled || /android|iphone|ipad|ipod|mobile/i.test(navigator.userAgent);
}

/** The origin that starts a sign-in and receives its result. */
export const pageOrigin = (): string => globalThis.location?.origin ?? appOrigin;

/** The OAuth redirect URI. */
export function providerCallback(provider: Provider): string {
  const isPreview = !isPhoneApp() && apiClient.isPreviewEnvironment();
  return `${isPreview ? pageOrigin() : apiOrigin()}/api/auth/${provider}/callback`;
}

/** Whether to trust sign-in messages from this origin. */
export const isOwnOrigin = (origin: string): boolean =>
  origin !== '' && [apiOrigin(), appOrigin, publicSiteOrigin, pageOrigin()].includes(origin);
