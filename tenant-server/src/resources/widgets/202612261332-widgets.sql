-- The entries that were uploaded as widgets, which the whole school is offered. Their copies are not among them.
CREATE TABLE widget (
  entry_id TEXT PRIMARY KEY REFERENCES drive_entry (id) ON DELETE CASCADE
) WITHOUT ROWID;
