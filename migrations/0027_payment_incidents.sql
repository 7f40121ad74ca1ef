-- Money that moved at a payment provider but not in the ledger. For operators only: no route reads this table.
CREATE TABLE IF NOT EXISTS payment_incidents (
  id TEXT PRIMARY KEY NOT NULL,                        -- hash of the incident's fields, so a redelivered event adds no row
  provider TEXT NOT NULL,                              -- paystack | flutterwave
  kind TEXT NOT NULL,                                  -- second_payment | payment_mismatch | deposit_closed | refund
  reference TEXT NOT NULL,                             -- our payment reference; '' if the provider sent none
  user_id TEXT,
  provider_transaction_id TEXT NOT NULL,
  provider_status TEXT NOT NULL,
  amount_kobo INTEGER,                                 -- as reported by the provider, in hundredths of `currency`
  currency TEXT NOT NULL,
  created_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_payment_incidents_newest ON payment_incidents (created_at DESC);
CREATE INDEX IF NOT EXISTS idx_payment_incidents_reference ON payment_incidents (reference);
