-- What members of staff tell of themselves. An account without a row has told nothing yet.
CREATE TABLE profile (
  account_id TEXT PRIMARY KEY REFERENCES account ON DELETE CASCADE,
  -- JSON, in the form in which pages read it.
  details TEXT NOT NULL DEFAULT '{}',
  -- The picture itself as a data address, like the account's avatar.
  logo TEXT,
  banner_id TEXT REFERENCES resource_file (id),
  connect_code TEXT UNIQUE
) WITHOUT ROWID;

CREATE INDEX profile_by_banner ON profile (banner_id);
