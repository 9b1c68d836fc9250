-- What files are uploaded for before it exists itself, such as a post. It belongs to whoever has used its id first.
CREATE TABLE file_base (
  type TEXT NOT NULL,
  id TEXT NOT NULL,
  owner_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  PRIMARY KEY (id, type)
) WITHOUT ROWID;

CREATE TABLE base_file (
  file_id TEXT PRIMARY KEY REFERENCES resource_file (id),
  base_type TEXT NOT NULL,
  base_id TEXT NOT NULL,
  FOREIGN KEY (base_id, base_type) REFERENCES file_base (id, type) ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX base_file_by_base ON base_file (base_id, base_type);
