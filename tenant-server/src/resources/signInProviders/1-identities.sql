-- Who an account's owner is at an outside provider.
CREATE TABLE provider_identity (
  provider TEXT NOT NULL,
  subject TEXT NOT NULL,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  PRIMARY KEY (provider, subject)
) WITHOUT ROWID;
CREATE INDEX provider_identity_by_account ON provider_identity (account_id);

-- People whom a provider has vouched for and who still have to accept the terms. Keys are stored hashed.
CREATE TABLE provider_newcomer (
  key TEXT PRIMARY KEY,
  provider TEXT NOT NULL,
  subject TEXT NOT NULL,
  type TEXT NOT NULL CHECK (type IN ('STAFF', 'STUDENT')),
  email TEXT,
  first_name TEXT NOT NULL,
  last_name TEXT NOT NULL,
  ends_at INTEGER NOT NULL
) WITHOUT ROWID;
