CREATE TABLE IF NOT EXISTS wallets (
  user_id TEXT PRIMARY KEY NOT NULL REFERENCES users(id),     -- no cascade: deleting a user must not delete money
  currency TEXT NOT NULL DEFAULT 'NGN',
  balance_kobo INTEGER NOT NULL DEFAULT 0 CHECK (balance_kobo >= 0),
  pending_kobo INTEGER NOT NULL DEFAULT 0,
  lifetime_earnings_kobo INTEGER NOT NULL DEFAULT 0,
  lifetime_tips_kobo INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS financial_transactions (
  id TEXT PRIMARY KEY NOT NULL,
  sender_user_id TEXT,                                 -- NULL for deposits
  recipient_user_id TEXT NOT NULL,
  amount_kobo INTEGER NOT NULL CHECK (amount_kobo > 0),
  fee_kobo INTEGER DEFAULT 0,
  currency TEXT NOT NULL DEFAULT 'NGN',
  transaction_type TEXT NOT NULL,
  status TEXT NOT NULL,                                -- pending | successful | failed | reversed (old rows: completed)
  reference TEXT NOT NULL UNIQUE,
  paystack_reference TEXT,
  narration TEXT,
  metadata TEXT,                                       -- JSON; holds the idempotencyKey
  created_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_ledger_sender ON financial_transactions (sender_user_id, created_at DESC);
CREATE INDEX IF NOT EXISTS idx_ledger_recipient ON financial_transactions (recipient_user_id, created_at DESC);
-- Used only by queries that write both expressions exactly like this: json_valid(metadata) AND json_extract(metadata, '$.idempotencyKey') = ?
-- Not unique: two users' deposits may carry the same client reference.
CREATE INDEX IF NOT EXISTS idx_ledger_idempotency ON financial_transactions (json_extract(metadata, '$.idempotencyKey')) WHERE json_valid(metadata);
