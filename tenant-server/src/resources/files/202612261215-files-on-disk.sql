-- Bytes that older stores kept here wait until the server has laid them on disk.
CREATE TABLE file_to_move (
  id TEXT PRIMARY KEY,
  bytes BLOB NOT NULL
);
INSERT INTO file_to_move SELECT id, bytes FROM resource_file;

-- A file is kept for as long as it is public or a row of any table references it.
CREATE TABLE rebuilt_file (
  id TEXT PRIMARY KEY,
  -- Names its bytes on disk, which copies share.
  hash TEXT NOT NULL,
  type TEXT NOT NULL,
  size INTEGER NOT NULL,
  name TEXT NOT NULL,
  -- Who brought it.
  owner_id TEXT REFERENCES account ON DELETE SET NULL,
  -- Shown to everybody, such as the pictures of the marketplace.
  is_public INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  unused_since INTEGER
) WITHOUT ROWID;
INSERT INTO rebuilt_file SELECT id, '', type, length(bytes), id, NULL, is_public, 0, NULL FROM resource_file;
DROP TABLE resource_file;
ALTER TABLE rebuilt_file RENAME TO resource_file;
CREATE INDEX resource_file_by_hash ON resource_file (hash);

-- What was made from a file's bytes, such as its THUMBNAIL. It goes with them.
CREATE TABLE file_variant (
  source_hash TEXT NOT NULL,
  kind TEXT NOT NULL,
  hash TEXT NOT NULL,
  type TEXT NOT NULL,
  PRIMARY KEY (source_hash, kind)
) WITHOUT ROWID;
CREATE INDEX file_variant_by_hash ON file_variant (hash);
