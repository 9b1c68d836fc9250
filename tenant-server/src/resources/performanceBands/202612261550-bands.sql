CREATE TABLE band_set (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  -- JSON lists; the bands stand highest first.
  grade_level_ids TEXT NOT NULL,
  bands TEXT NOT NULL,
  updated_at INTEGER NOT NULL
) WITHOUT ROWID;
