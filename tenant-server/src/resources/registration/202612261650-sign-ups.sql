-- Teachers who have signed up. There is no account until the link of their mail is opened. Keys are stored hashed.
CREATE TABLE sign_up (
  -- The account will have it.
  id TEXT PRIMARY KEY,
  key TEXT NOT NULL,
  login TEXT NOT NULL COLLATE NOCASE,
  email TEXT NOT NULL COLLATE NOCASE,
  first_name TEXT NOT NULL,
  last_name TEXT NOT NULL,
  -- NULL once the account has it.
  password TEXT,
  email_opt_in INTEGER NOT NULL,
  made_at INTEGER NOT NULL
) WITHOUT ROWID;

-- What the picture shows that a browser has fetched last, by the hash of its cookie.
CREATE TABLE captcha (
  token TEXT PRIMARY KEY,
  answer TEXT NOT NULL,
  ends_at INTEGER NOT NULL
) WITHOUT ROWID;

-- The sealed tokens for the drive of a newcomer who came from there.
ALTER TABLE provider_newcomer ADD COLUMN drive_tokens TEXT;
