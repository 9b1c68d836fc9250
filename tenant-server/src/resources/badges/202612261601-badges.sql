-- Its name, owner and properties are those of its drive entry.
CREATE TABLE badge (
  id TEXT PRIMARY KEY,
  points INTEGER NOT NULL,
  -- The look, as JSON, and the picture that a page has drawn of it.
  metadata TEXT NOT NULL,
  file_id TEXT NOT NULL REFERENCES resource_file (id)
) WITHOUT ROWID;
CREATE INDEX badge_by_file ON badge (file_id);

-- It keeps the badge as it was, which may since have been changed or deleted.
CREATE TABLE badge_award (
  id TEXT NOT NULL UNIQUE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  student_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  teacher_id TEXT REFERENCES account ON DELETE SET NULL,
  awarded_at INTEGER NOT NULL,
  notes TEXT NOT NULL,
  badge_id TEXT NOT NULL,
  name TEXT NOT NULL,
  points INTEGER NOT NULL,
  file_id TEXT NOT NULL REFERENCES resource_file (id)
);
CREATE INDEX badge_award_by_class ON badge_award (class_id, awarded_at);
CREATE INDEX badge_award_by_student ON badge_award (student_id);
CREATE INDEX badge_award_by_file ON badge_award (file_id);
