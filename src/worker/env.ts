import type { DatabaseBinding, EmailQueue, MediaBucket, RoomNamespace } from '../server/bindings.ts';
import type { KelumiDatabase } from '../server/db.ts';

/** Ignored by a host without durable storage. */
export const PAYMENT_SECRETS = ['PAYSTACK_SECRET_KEY', 'FLUTTERWAVE_SECRET_KEY', 'FLUTTERWAVE_SECRET_HASH'] as const;

/** Text settings of a deployment; `.env.example` explains each. */
export const SETTING_NAMES = [
  'ENVIRONMENT',
  'DEVELOPMENT_USER_ID',
  'CORS_ORIGIN',
  'APP_HOSTNAME',
  'MARKETING_HOSTNAME',
  'API_HOSTNAME',
  'APP_URL',
  'PREVIEW_ORIGIN_PATTERN',
  'PREVIEW_HOST_SUFFIX',
  'JWT_SECRET',
  'MAIL_PAYLOAD_SECRET',
  'PRIVATE_RELAY_EMAIL_DOMAIN',
  'LEGACY_PASSWORD_PREFIX',
  'CODE_HASH_PREFIX',
  'RESET_TARGET_HASH_PREFIX',
  'HANDOFF_HASH_PREFIX',
  'PKCE_LABEL',
  ...PAYMENT_SECRETS,
  'PAYSTACK_API_BASE_URL',
  'FLUTTERWAVE_API_BASE_URL',
  'PREMIUM_TEST_MODE',
  'PREMIUM_TEST_USERNAME',
  'PREMIUM_TEST_USER_ID',
  'GOOGLE_CLIENT_ID',
  'GOOGLE_WEB_CLIENT_ID',
  'GOOGLE_ANDROID_CLIENT_ID',
  'GOOGLE_IOS_CLIENT_ID',
  'GOOGLE_CLIENT_SECRET',
  'GOOGLE_REDIRECT_URI',
  'GOOGLE_AUTHORIZATION_URL',
  'GOOGLE_TOKEN_URL',
  'GOOGLE_KEYS_URL',
  'GOOGLE_ISSUERS',
  'APPLE_CLIENT_ID',
  'APPLE_SERVICES_ID',
  'APPLE_BUNDLE_ID',
  'APPLE_TEAM_ID',
  'APPLE_KEY_ID',
  'APPLE_PRIVATE_KEY',
  'APPLE_REDIRECT_URI',
  'APPLE_AUTHORIZATION_URL',
  'APPLE_TOKEN_URL',
  'APPLE_KEYS_URL',
  'APPLE_ISSUER',
  'VITE_FLUTTERWAVE_CHECKOUT_HOST',
  'VITE_GOOGLE_WEB_CLIENT_ID',
  'VITE_PAYSTACK_CHECKOUT_HOST',
  'VITE_PLACEHOLDER_EMAIL_DOMAIN',
] as const;

export type Settings = Partial<Record<(typeof SETTING_NAMES)[number], string>>;

export interface Bindings {
  DB: DatabaseBinding;
  MEDIA_BUCKET?: MediaBucket;
  MESSAGING_ROOM?: RoomNamespace;
  EMAIL_QUEUE: EmailQueue;
  /** The network address that sent the request, for limits per client (see `clientOf`). */
  CLIENT_ADDRESS?: string;
}

/** The environment as the platform or the host passes it. Everything is optional. */
export type WorkerEnv = Settings & Partial<Bindings>;

/** The environment as routes see it, with defaults for the database and the mail queue. */
export type RouteEnv = Settings & Bindings;

export type RouteHandler = (request: Request, url: URL, env: RouteEnv, db: KelumiDatabase) => Promise<Response>;
