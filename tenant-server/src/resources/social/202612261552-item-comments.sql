CREATE TABLE item_comment (
  seq INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  author_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  content TEXT NOT NULL
);
CREATE INDEX item_comment_by_entry ON item_comment (entry_id);
CREATE INDEX item_comment_by_author ON item_comment (author_id);

-- The items whose owners want no further comments.
CREATE TABLE closed_page (
  entry_id TEXT PRIMARY KEY REFERENCES drive_entry (id) ON DELETE CASCADE
) WITHOUT ROWID;
