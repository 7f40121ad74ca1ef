CREATE TABLE IF NOT EXISTS users (
  id TEXT PRIMARY KEY NOT NULL,                        -- "usr_" + 32 hex; "kelumi_treasury" for the treasury
  username TEXT NOT NULL,                              -- lower case, no "@"
  email TEXT,                                          -- lower case
  phone_number TEXT,                                   -- "+" and 7 to 15 digits
  password_hash TEXT,                                  -- NULL = account without a password
  display_name TEXT NOT NULL,
  first_name TEXT,
  last_name TEXT,
  avatar_url TEXT,
  banner_url TEXT,
  video_avatar_url TEXT,
  header_video_url TEXT,
  audio_intro_url TEXT,
  audio_intro_duration REAL,
  bio TEXT,                                            -- '' and NULL are distinct values
  location TEXT,
  website TEXT,
  birth_date TEXT,                                     -- YYYY-MM-DD
  gender TEXT,
  mood TEXT,
  category TEXT,
  interests TEXT,                                      -- interests and the next two columns hold a JSON array or comma-separated names
  future_direction TEXT,
  creator_interests TEXT,
  account_type TEXT NOT NULL DEFAULT 'personal',
  is_verified INTEGER NOT NULL DEFAULT 0,
  status TEXT NOT NULL DEFAULT 'active',
  is_discoverable INTEGER NOT NULL DEFAULT 1,          -- no route sets it, so this default is what makes users appear in suggestions
  theme_preset TEXT DEFAULT 'default',
  button_style TEXT DEFAULT 'solid',
  subscription_tier TEXT DEFAULT 'free',
  handedness TEXT DEFAULT 'right',
  email_verified INTEGER NOT NULL DEFAULT 0,
  phone_verified INTEGER NOT NULL DEFAULT 0,
  onboarding_status TEXT,                              -- NULL after the full registration form
  onboarding_step TEXT,
  onboarding_completed_at INTEGER,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
);
CREATE UNIQUE INDEX IF NOT EXISTS idx_users_username ON users (LOWER(username));   -- 409 USERNAME_TAKEN; serves LOWER(username) = ?
CREATE UNIQUE INDEX IF NOT EXISTS idx_users_email ON users (LOWER(email));         -- 409 EMAIL_TAKEN; NULLs never conflict
CREATE UNIQUE INDEX IF NOT EXISTS idx_users_phone ON users (phone_number);         -- 409 PHONE_TAKEN
CREATE INDEX IF NOT EXISTS idx_users_newest ON users (created_at DESC, id) WHERE status = 'active' AND is_discoverable = 1;  -- people suggestions (replaced in 0028)

CREATE TABLE IF NOT EXISTS creator_profiles (
  user_id TEXT PRIMARY KEY NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  category TEXT NOT NULL DEFAULT 'Creator',
  updated_at INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS user_auth_providers (
  id TEXT PRIMARY KEY,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  provider TEXT NOT NULL CHECK (provider IN ('google', 'apple')),
  provider_subject TEXT NOT NULL,
  provider_email TEXT COLLATE NOCASE,
  email_verified INTEGER NOT NULL DEFAULT 0 CHECK (email_verified IN (0, 1)),
  is_private_relay INTEGER NOT NULL DEFAULT 0 CHECK (is_private_relay IN (0, 1)),
  profile_name TEXT,
  avatar_url TEXT,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  UNIQUE (provider, provider_subject)                  -- a provider identity belongs to one account
);
CREATE INDEX IF NOT EXISTS idx_auth_providers_user ON user_auth_providers (user_id);

CREATE TABLE IF NOT EXISTS oauth_registration_handoffs (
  id TEXT PRIMARY KEY NOT NULL,
  code_hash TEXT NOT NULL UNIQUE,
  provider TEXT NOT NULL,
  provider_subject TEXT NOT NULL,
  provider_email TEXT,
  email_verified INTEGER NOT NULL DEFAULT 0,
  is_private_relay INTEGER NOT NULL DEFAULT 0,
  profile_name TEXT,
  first_name TEXT,
  last_name TEXT,
  avatar_url TEXT,
  expires_at INTEGER NOT NULL,
  consumed_at INTEGER,
  created_at INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS oauth_handoffs (
  id TEXT PRIMARY KEY NOT NULL,
  code_hash TEXT NOT NULL UNIQUE,
  token TEXT NOT NULL,                                 -- encrypted with AES-GCM
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  is_new_user INTEGER NOT NULL DEFAULT 0,
  expires_at INTEGER NOT NULL,
  consumed_at INTEGER,
  created_at INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS auth_sessions (
  id TEXT PRIMARY KEY NOT NULL,                        -- the token's jti
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  expires_at INTEGER NOT NULL,
  last_seen_at INTEGER NOT NULL,
  user_agent TEXT,
  revoked_at INTEGER
);
CREATE INDEX IF NOT EXISTS idx_auth_sessions_user ON auth_sessions (user_id, last_seen_at DESC);

CREATE TABLE IF NOT EXISTS password_reset_challenges (
  id TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  target_hash TEXT NOT NULL,
  token_hash TEXT NOT NULL,
  code_hash TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  consumed_at INTEGER,
  attempt_count INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_password_reset_target ON password_reset_challenges (target_hash, created_at DESC);

CREATE TABLE IF NOT EXISTS user_otp_verifications (
  id TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  channel TEXT NOT NULL,                               -- "email" | "phone"
  target TEXT NOT NULL,
  code_hash TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  consumed INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  attempt_count INTEGER NOT NULL DEFAULT 0,
  last_attempt_at INTEGER
);
CREATE INDEX IF NOT EXISTS idx_otp_user_channel ON user_otp_verifications (user_id, channel, created_at DESC);

CREATE TABLE IF NOT EXISTS passkey_credentials (
  id TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  credential_id TEXT NOT NULL UNIQUE,
  public_key_json TEXT NOT NULL,                       -- {"0":165,"1":1,...}
  counter INTEGER NOT NULL DEFAULT 0,
  transports_json TEXT,
  created_at INTEGER NOT NULL,
  last_used_at INTEGER
);
CREATE INDEX IF NOT EXISTS idx_passkeys_user ON passkey_credentials (user_id, created_at DESC);

CREATE TABLE IF NOT EXISTS passkey_challenges (
  id TEXT PRIMARY KEY NOT NULL,
  user_id TEXT REFERENCES users(id) ON DELETE CASCADE,
  challenge TEXT NOT NULL UNIQUE,
  type TEXT NOT NULL,                                  -- "registration" | "authentication"
  expires_at INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  consumed_at INTEGER DEFAULT NULL                     -- omitted on insert
);

CREATE TABLE IF NOT EXISTS email_jobs (
  id TEXT PRIMARY KEY NOT NULL,
  idempotency_key TEXT NOT NULL UNIQUE,
  user_id TEXT,
  template_key TEXT NOT NULL,
  recipient_email TEXT NOT NULL,
  subject TEXT,
  payload_json TEXT,
  status TEXT NOT NULL DEFAULT 'queued',               -- queued | processing | sent | failed
  priority INTEGER NOT NULL DEFAULT 100,
  attempt_count INTEGER NOT NULL DEFAULT 0,
  available_at INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  last_attempt_at INTEGER,
  sent_at INTEGER,
  provider TEXT,
  provider_message_id TEXT,
  last_error_code TEXT,
  last_error_message TEXT,
  next_retry_at INTEGER
);
CREATE INDEX IF NOT EXISTS idx_email_jobs_due ON email_jobs (status, priority, created_at);

CREATE TABLE IF NOT EXISTS email_job_events (
  id TEXT PRIMARY KEY NOT NULL,
  email_job_id TEXT NOT NULL REFERENCES email_jobs(id) ON DELETE CASCADE,
  event_type TEXT NOT NULL,
  provider TEXT,
  provider_message_id TEXT,
  error_code TEXT,
  error_message TEXT,
  metadata_json TEXT,
  created_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_email_job_events_job ON email_job_events (email_job_id, created_at);
