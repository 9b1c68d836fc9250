-- Keys are stored hashed, like passwords.
CREATE TABLE password_reset (
  key TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  ends_at INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX password_reset_by_account ON password_reset (account_id);
