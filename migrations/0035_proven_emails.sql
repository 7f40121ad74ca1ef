-- An unverified e-mail address reserves nothing: several accounts can have typed it, and only the one that verifies it owns it.
-- Until then it signs in the first who typed it.
ALTER TABLE users ADD COLUMN email_changed_at INTEGER;   -- NULL = since the sign-up, or before this migration
DROP INDEX IF EXISTS idx_users_email;
CREATE INDEX idx_users_email ON users (LOWER(email), email_verified DESC, COALESCE(email_changed_at, created_at));
CREATE UNIQUE INDEX idx_users_verified_email ON users (LOWER(email)) WHERE email_verified = 1;   -- 409 EMAIL_TAKEN

-- Codes are limited per mailbox, which several addresses can share ("ada+1@", "ada+2@").
ALTER TABLE user_otp_verifications ADD COLUMN mailbox TEXT;
CREATE INDEX idx_otp_mailbox ON user_otp_verifications (mailbox, created_at);
