// Where the client runs and what it was built with. An empty setting stands for nothing and matches nothing.
import { apiClient, apiOrigin } from '../api/apiClient.ts';

const env = import.meta.env;

/** The address of the app and that of the public site, for pages that come from elsewhere, as the phone app's do. */
const appOrigin: string = env.VITE_APP_ORIGIN ?? '';
const publicSiteOrigin: string = env.VITE_SITE_ORIGIN ?? '';
export const googleWebClientId: string = env.VITE_GOOGLE_WEB_CLIENT_ID ?? '';
const appleClientId: string = env.VITE_APPLE_SERVICES_ID || env.VITE_APPLE_CLIENT_ID || '';

export type Provider = 'google' | 'apple';

/** The providers that this build offers a button for. */
export const offeredProviders: readonly Provider[] = [
  ...(googleWebClientId ? ['google' as const] : []),
  ...(appleClientId ? ['apple' as const] : []),
];

/** The phone app puts its bridge into the page. In a browser there is none, or one that says so. */
export const isPhoneApp = (): boolean =>
  (globalThis as { Capacitor?: { isNativePlatform?(): boolean } }).Capacitor?.isNativePlatform?.() === true;

/** Whether a sign-in through a provider takes the whole page along, because a window of its own would be lost or refused. */
export function leavesPageForProvider(): boolean {
  const isInstalled =
    (navigator as { standalone?: boolean }).standalone === true ||
    ['standalone', 'window-controls-overlay'].some((mode) => matchMedia(`(display-mode: ${mode})`).matches);
  return isInstalled || /android|iphone|ipad|ipod|mobile/i.test(navigator.userAgent);
}

/** The origin that asks for a sign-in and hears of its outcome. */
export const pageOrigin = (): string => globalThis.location?.origin ?? appOrigin;

/** Where the provider sends people back to. */
export function providerCallback(provider: Provider): string {
  const isPreview = !isPhoneApp() && apiClient.isPreviewEnvironment();
  return `${isPreview ? pageOrigin() : apiOrigin()}/api/auth/${provider}/callback`;
}

/** Whose messages about a sign-in are believed. */
export const isOwnOrigin = (origin: string): boolean =>
  origin !== '' && [apiOrigin(), appOrigin, publicSiteOrigin, pageOrigin()].includes(origin);
