-- Who has saved a record last, and when. Records of every table have such a row once they were saved.
CREATE TABLE last_save (
  record_id TEXT PRIMARY KEY,
  saved_at INTEGER NOT NULL,
  account_id TEXT REFERENCES account ON DELETE SET NULL
) WITHOUT ROWID;
CREATE INDEX last_save_account ON last_save (account_id);
