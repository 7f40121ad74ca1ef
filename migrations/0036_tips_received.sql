-- The tips that each user received, net of fees. Every tip adds to it in the batch that moves the money. Computed anew here, so
-- these statements may be run again, for example if tips were sent between this migration and the deployment of the code.
UPDATE wallets SET lifetime_tips_kobo = COALESCE((
  SELECT SUM(amount_kobo - COALESCE(fee_kobo, 0)) FROM financial_transactions
  WHERE recipient_user_id = wallets.user_id AND transaction_type = 'tip' AND status IN ('successful', 'completed')), 0);

-- A deposit whose refund was reported before its charge is closed from now on. This closes the earlier ones.
UPDATE financial_transactions SET status = 'reversed'
WHERE transaction_type = 'deposit' AND status = 'pending' AND reference IN (SELECT reference FROM payment_incidents WHERE kind = 'refund');
