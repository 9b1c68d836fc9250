-- The browsers in which a user has proved the password: guesses made elsewhere don't count against them.
CREATE TABLE known_browser (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  browser TEXT NOT NULL,
  seen_at INTEGER NOT NULL,
  PRIMARY KEY (account_id, browser)
) WITHOUT ROWID;
