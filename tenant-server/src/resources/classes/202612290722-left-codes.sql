-- Of co-teachers who have left the class. Learners who know them still come to it.
CREATE TABLE left_code (
  code TEXT PRIMARY KEY COLLATE NOCASE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX left_code_by_class ON left_code (class_id);
