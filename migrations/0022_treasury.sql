-- No file is missing: the numbers 0010 to 0021 were never used here. A new migration takes the number after the highest.
INSERT OR IGNORE INTO users (id, username, display_name, first_name, last_name, account_type, is_verified, status, is_discoverable, created_at, updated_at)
VALUES ('kelumi_treasury', 'kelumi_treasury', 'Kelumi Platform Treasury', 'Kelumi', 'Treasury', 'business', 1, 'active',
        0,                                             -- keeps the treasury out of people suggestions
        1710000000000, 1710000000000);
INSERT OR IGNORE INTO wallets (user_id, currency, balance_kobo, pending_kobo, lifetime_earnings_kobo, lifetime_tips_kobo, created_at, updated_at)
VALUES ('kelumi_treasury', 'NGN', 0, 0, 0, 0, 1710000000000, 1710000000000);
