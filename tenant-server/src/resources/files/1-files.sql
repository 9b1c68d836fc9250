CREATE TABLE resource_file (
  id TEXT PRIMARY KEY,
  type TEXT NOT NULL,
  bytes BLOB NOT NULL,
  -- Shown to everybody, such as the pictures of the marketplace.
  is_public INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
