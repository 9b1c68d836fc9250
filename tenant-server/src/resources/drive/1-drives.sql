-- The folder in which everything lies that a user owns.
CREATE TABLE drive (
  account_id TEXT PRIMARY KEY REFERENCES account (id) ON DELETE CASCADE,
  root_id TEXT NOT NULL UNIQUE
) WITHOUT ROWID;
