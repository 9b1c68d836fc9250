CREATE TABLE account (
  id TEXT PRIMARY KEY,
  login TEXT NOT NULL UNIQUE COLLATE NOCASE,
  type TEXT NOT NULL CHECK (type IN ('STAFF', 'STUDENT')),
  first_name TEXT NOT NULL,
  middle_name TEXT NOT NULL DEFAULT '',
  last_name TEXT NOT NULL,
  password TEXT,
  terms_accepted_at INTEGER
) WITHOUT ROWID;

CREATE TABLE account_permission (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  code TEXT NOT NULL,
  PRIMARY KEY (account_id, code)
) WITHOUT ROWID;

-- Tokens are stored hashed; `id` is the public name of a session among people who work together.
CREATE TABLE session (
  token TEXT PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  used_at INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX session_by_account ON session (account_id);
CREATE INDEX session_by_use ON session (used_at);

CREATE TABLE device_token (
  token TEXT PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  device_id TEXT NOT NULL,
  granted_at INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX device_token_by_device ON device_token (account_id, device_id);
