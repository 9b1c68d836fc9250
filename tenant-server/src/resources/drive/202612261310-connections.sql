-- A user's account at a cloud drive or on another server. The secret is sealed, and never a password.
CREATE TABLE drive_connection (
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  source_type TEXT NOT NULL,
  secret TEXT NOT NULL,
  PRIMARY KEY (account_id, source_type)
) WITHOUT ROWID;
