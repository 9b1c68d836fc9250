-- What stays of a session after its end.
CREATE TABLE session_tracker (
  id TEXT PRIMARY KEY,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  teacher_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  started_at INTEGER NOT NULL,
  ended_at INTEGER
) WITHOUT ROWID;
CREATE INDEX session_tracker_by_class ON session_tracker (class_id, started_at);
CREATE INDEX session_tracker_by_teacher ON session_tracker (teacher_id);

-- The name is the lesson's at that time: the history outlives the lesson.
CREATE TABLE delivered_lesson (
  tracker_id TEXT NOT NULL REFERENCES session_tracker ON DELETE CASCADE,
  lesson_id TEXT NOT NULL,
  name TEXT NOT NULL,
  delivered_at INTEGER NOT NULL,
  PRIMARY KEY (tracker_id, lesson_id)
) WITHOUT ROWID;
CREATE INDEX delivered_lesson_by_lesson ON delivered_lesson (lesson_id);

ALTER TABLE class_session ADD COLUMN tracker_id TEXT;
ALTER TABLE class_session ADD COLUMN lesson_id TEXT;
ALTER TABLE class_session ADD COLUMN lesson_name TEXT;
ALTER TABLE class_session ADD COLUMN temp_lesson_id TEXT;

UPDATE class_session SET tracker_id = lower(hex(randomblob(16))) WHERE started_at IS NOT NULL;
INSERT INTO session_tracker (id, class_id, teacher_id, started_at)
  SELECT tracker_id, class_id, teacher_id, started_at FROM class_session WHERE started_at IS NOT NULL;

-- Who is there is known to the event bus alone.
ALTER TABLE class_session_member ADD COLUMN is_removed INTEGER NOT NULL DEFAULT 0;
UPDATE class_session_member SET is_removed = presence = 'removed';
ALTER TABLE class_session_member DROP COLUMN presence;

-- The cards, files and activities that were shown at an address, and by whom. They are open to those who hear there.
CREATE TABLE class_session_shown (
  session_token TEXT NOT NULL REFERENCES class_session ON DELETE CASCADE,
  address TEXT NOT NULL,
  object_id TEXT NOT NULL,
  PRIMARY KEY (session_token, object_id, address)
) WITHOUT ROWID;
