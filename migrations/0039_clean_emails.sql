-- New addresses are normalized when they are entered. Older ones could end with a dot or contain soft hyphens, which mailers drop.
-- One that another account has verified in its clean form stays as it is, and still signs in.
UPDATE OR IGNORE users SET email = RTRIM(REPLACE(email, char(173), ''), '.') WHERE email LIKE '%.' OR INSTR(email, char(173)) > 0;
