-- User names as they are compared. Accounts from before may share one.
ALTER TABLE account ADD COLUMN folded_login TEXT NOT NULL DEFAULT '';
UPDATE account SET folded_login = fold_login(login);
CREATE INDEX account_by_folded_login ON account (folded_login);
