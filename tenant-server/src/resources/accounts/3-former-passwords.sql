-- Stored hashed, like the present one.
CREATE TABLE former_password (
  number INTEGER PRIMARY KEY,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  password TEXT NOT NULL
);
CREATE INDEX former_password_by_account ON former_password (account_id);
