-- Lets each new challenge delete a few expired ones without scanning the table.
CREATE INDEX IF NOT EXISTS idx_passkey_challenges_expiry ON passkey_challenges (expires_at);
