-- A question that was put to a class session. It outlives session and lesson; the lesson may be one of a file.
CREATE TABLE poll (
  position INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  tracker_id TEXT NOT NULL REFERENCES session_tracker ON DELETE CASCADE,
  teacher_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  lesson_id TEXT,
  card_id TEXT,
  type_id TEXT NOT NULL,
  options TEXT NOT NULL,
  instructions TEXT NOT NULL,
  status TEXT NOT NULL CHECK (status IN ('STARTED', 'PAUSED', 'RESUMED', 'STOPPED')),
  started_at INTEGER NOT NULL,
  stopped_at INTEGER,
  unresponded TEXT NOT NULL DEFAULT '[]',
  -- Last, since it may hold a screenshot that most readers skip.
  card TEXT NOT NULL
);
CREATE INDEX poll_by_tracker ON poll (tracker_id);
CREATE INDEX poll_by_lesson ON poll (lesson_id);
CREATE INDEX poll_by_class ON poll (class_id);
CREATE INDEX poll_by_teacher ON poll (teacher_id);

-- Every answer stays, also one that its student has changed. The member is a user token, or a handset's device id.
CREATE TABLE poll_response (
  id TEXT PRIMARY KEY,
  poll_id TEXT NOT NULL REFERENCES poll (id) ON DELETE CASCADE,
  member TEXT NOT NULL,
  student_id TEXT REFERENCES account ON DELETE SET NULL,
  name TEXT NOT NULL,
  response_time INTEGER NOT NULL,
  answer TEXT NOT NULL
);
CREATE INDEX poll_response_by_poll ON poll_response (poll_id, response_time, member);
CREATE INDEX poll_response_by_student ON poll_response (student_id);

-- The pictures of a poll's card, and with a member those that this member has sent.
CREATE TABLE poll_file (
  file_id TEXT NOT NULL REFERENCES resource_file ON DELETE CASCADE,
  poll_id TEXT NOT NULL REFERENCES poll (id) ON DELETE CASCADE,
  member TEXT,
  PRIMARY KEY (file_id, poll_id)
) WITHOUT ROWID;
CREATE INDEX poll_file_by_poll ON poll_file (poll_id);
