-- What a deletion took from an entry. For a day, whoever deleted it can have it back.
CREATE TABLE deleted_entry (
  entry_id TEXT PRIMARY KEY REFERENCES drive_entry (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  deleted_at INTEGER NOT NULL,
  remains TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX deleted_entry_by_date ON deleted_entry (deleted_at);
CREATE INDEX deleted_entry_by_account ON deleted_entry (account_id);
