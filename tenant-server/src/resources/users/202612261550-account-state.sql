ALTER TABLE account ADD COLUMN is_active INTEGER NOT NULL DEFAULT 1;
ALTER TABLE account ADD COLUMN is_publisher INTEGER NOT NULL DEFAULT 0;
-- Its owner signs in at an outside provider, or with the password of the school's directory.
ALTER TABLE account ADD COLUMN is_external INTEGER NOT NULL DEFAULT 0;
ALTER TABLE account ADD COLUMN user_code TEXT NOT NULL DEFAULT '';
ALTER TABLE account ADD COLUMN updated_at INTEGER NOT NULL DEFAULT 0;
-- When email_opt_in was last decided.
ALTER TABLE account ADD COLUMN email_opt_in_at INTEGER NOT NULL DEFAULT 0;

UPDATE account SET updated_at = coalesce(terms_accepted_at, unixepoch() * 1000);
UPDATE account SET is_external = 1 WHERE password IS NULL AND id IN (SELECT account_id FROM provider_identity);
