-- The providers that the school's administrators have set up, one of each type.
CREATE TABLE auth_provider (
  id TEXT PRIMARY KEY,
  type_id TEXT NOT NULL UNIQUE,
  name TEXT NOT NULL,
  is_active INTEGER NOT NULL,
  offers_sign_in INTEGER NOT NULL,
  offers_drive INTEGER NOT NULL,
  -- As JSON; the secret is sealed.
  settings TEXT NOT NULL,
  secret TEXT,
  updated_at INTEGER NOT NULL
) WITHOUT ROWID;

-- Sign-ins that have left for the school's ADFS. The browser that began one holds the secret.
CREATE TABLE saml_request (
  id TEXT PRIMARY KEY,
  browser TEXT NOT NULL,
  state TEXT NOT NULL,
  ends_at INTEGER NOT NULL,
  -- Whom the answer has vouched for, as JSON, and the key with which its browser comes back.
  identity TEXT,
  ticket TEXT UNIQUE
) WITHOUT ROWID;
