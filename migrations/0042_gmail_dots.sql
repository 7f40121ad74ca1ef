-- Gmail ignores the dots in an address, so its owner is found however they were typed.
CREATE INDEX idx_users_email_owner ON users (CASE WHEN email LIKE '%@gmail.com' THEN REPLACE(LOWER(email), '.', '') ELSE LOWER(email) END);
