CREATE TABLE theme (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  type TEXT NOT NULL CHECK (type IN ('SYSTEM', 'CUSTOM')),
  owner_id TEXT REFERENCES account ON DELETE SET NULL,
  content TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  -- A deleted theme is only taken out of its owner's list: lessons go on using it.
  deleted INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX theme_by_owner ON theme (owner_id);

-- Keeps the background pictures for as long as their theme.
CREATE TABLE theme_file (
  theme_id TEXT NOT NULL REFERENCES theme ON DELETE CASCADE,
  file_id TEXT NOT NULL REFERENCES resource_file ON DELETE CASCADE,
  PRIMARY KEY (theme_id, file_id)
) WITHOUT ROWID;
