CREATE TABLE video_mark (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  name TEXT NOT NULL,
  status TEXT NOT NULL,
  PRIMARY KEY (account_id, name)
) WITHOUT ROWID;
