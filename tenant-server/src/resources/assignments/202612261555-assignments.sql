-- Names, places and rights of rubrics and assignments are their drive entries'. So are an assignment's resources.
CREATE TABLE rubric (
  id TEXT PRIMARY KEY,
  advanced INTEGER NOT NULL,
  criteria TEXT NOT NULL
);

CREATE TABLE assignment (
  id TEXT PRIMARY KEY,
  instructions TEXT NOT NULL DEFAULT '',
  -- It may name a rubric that has been deleted: deliveries then keep their copy.
  rubric_id TEXT
);
CREATE INDEX assignment_by_rubric ON assignment (rubric_id);

-- One delivery to one class. It outlives its assignment, so it only names it.
CREATE TABLE assignment_tracker (
  id TEXT PRIMARY KEY,
  assignment_id TEXT NOT NULL,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  teacher_id TEXT REFERENCES account ON DELETE SET NULL,
  title TEXT NOT NULL DEFAULT '',
  description TEXT NOT NULL DEFAULT '',
  instructions TEXT NOT NULL DEFAULT '',
  rubric TEXT,
  rubric_max_score REAL,
  start_date INTEGER NOT NULL,
  due_date INTEGER NOT NULL,
  -- None: it isn't scored.
  max_score REAL,
  show_scores INTEGER NOT NULL DEFAULT 0,
  group_work INTEGER NOT NULL,
  takes_newcomers INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  closed_at INTEGER
);
CREATE INDEX assignment_tracker_by_class ON assignment_tracker (class_id, due_date);
CREATE INDEX assignment_tracker_by_assignment ON assignment_tracker (assignment_id);

CREATE TABLE assignment_tracker_resource (
  tracker_id TEXT NOT NULL REFERENCES assignment_tracker ON DELETE CASCADE,
  entry_id TEXT NOT NULL,
  position INTEGER NOT NULL,
  object_id TEXT NOT NULL,
  object_type TEXT NOT NULL,
  name TEXT NOT NULL,
  PRIMARY KEY (tracker_id, entry_id)
) WITHOUT ROWID;
CREATE INDEX assignment_tracker_resource_by_entry ON assignment_tracker_resource (entry_id);

-- The pictures in a tracker's instructions and rubric.
CREATE TABLE assignment_tracker_file (
  tracker_id TEXT NOT NULL REFERENCES assignment_tracker ON DELETE CASCADE,
  file_id TEXT NOT NULL REFERENCES resource_file,
  PRIMARY KEY (tracker_id, file_id)
) WITHOUT ROWID;
CREATE INDEX assignment_tracker_file_by_file ON assignment_tracker_file (file_id);

-- The self-paced delivery of an assessment, or of one question set of a lesson. One that a teacher deletes stays
-- named here, so that it isn't made again.
CREATE TABLE assignment_assessment (
  delivery_token TEXT PRIMARY KEY,
  tracker_id TEXT NOT NULL REFERENCES assignment_tracker ON DELETE CASCADE,
  entry_id TEXT NOT NULL,
  section_id TEXT NOT NULL DEFAULT '',
  UNIQUE (tracker_id, entry_id, section_id)
);

-- A student's response, or a group's. A member's names the group's, shares its status and holds only an override and notes.
CREATE TABLE assignment_response (
  id TEXT PRIMARY KEY,
  tracker_id TEXT NOT NULL REFERENCES assignment_tracker ON DELETE CASCADE,
  account_id TEXT REFERENCES account ON DELETE CASCADE,
  group_response_id TEXT REFERENCES assignment_response ON DELETE CASCADE,
  group_id TEXT,
  group_name TEXT,
  status TEXT NOT NULL DEFAULT 'CREATED' CHECK (status IN ('CREATED', 'OPENED', 'COMPLETED')),
  submitted_at INTEGER,
  text TEXT NOT NULL DEFAULT '',
  -- Drive entries, from the first opening on.
  folder_id TEXT UNIQUE,
  lesson_id TEXT,
  notes TEXT NOT NULL DEFAULT '',
  typed_score REAL,
  score_override INTEGER NOT NULL DEFAULT 0,
  override_reason TEXT NOT NULL DEFAULT '',
  rubric_score REAL,
  UNIQUE (tracker_id, account_id)
);
CREATE INDEX assignment_response_by_account ON assignment_response (account_id);
CREATE INDEX assignment_response_by_group ON assignment_response (group_response_id);

CREATE TABLE assignment_grading (
  response_id TEXT PRIMARY KEY REFERENCES assignment_response ON DELETE CASCADE,
  grades TEXT NOT NULL,
  comments TEXT NOT NULL
);
