CREATE TABLE drive_like (
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  PRIMARY KEY (entry_id, account_id)
) WITHOUT ROWID;

-- Staff who were sent an entry by mail, and may read it.
CREATE TABLE drive_invitation (
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  PRIMARY KEY (entry_id, account_id)
) WITHOUT ROWID;
