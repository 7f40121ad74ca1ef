-- Every wallet request looks for pending deposits. Without this index it scans a week of received tips.
CREATE INDEX IF NOT EXISTS idx_ledger_pending_deposits ON financial_transactions (recipient_user_id, created_at DESC)
  WHERE transaction_type = 'deposit' AND status = 'pending';
