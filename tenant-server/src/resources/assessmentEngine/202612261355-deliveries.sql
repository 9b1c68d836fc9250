-- A delivery outlives its assessment, its lesson and its session, so it only names them.
CREATE TABLE delivery (
  token TEXT PRIMARY KEY,
  kind TEXT NOT NULL CHECK (kind IN ('LIVE', 'SELF_PACED', 'PREVIEW')),
  owner_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  assessment_id TEXT NOT NULL,
  assessment_section_id TEXT,
  lesson_id TEXT,
  session_token TEXT,
  tracker_id TEXT,
  title TEXT NOT NULL,
  settings TEXT NOT NULL,
  outline TEXT NOT NULL,
  status TEXT NOT NULL CHECK (status IN ('STARTED', 'PAUSED', 'ENDED')),
  delivered_at INTEGER NOT NULL,
  -- Of the one clock of a live delivery. Resuming moves it by the length of the pause.
  deadline INTEGER,
  paused_at INTEGER,
  ended_at INTEGER
);
CREATE INDEX delivery_by_class ON delivery (class_id, delivered_at);
CREATE INDEX delivery_by_session ON delivery (session_token);
CREATE INDEX delivery_by_deadline ON delivery (deadline) WHERE status = 'STARTED';
CREATE INDEX delivery_previews ON delivery (delivered_at) WHERE kind = 'PREVIEW';

-- As it was at the start, with its key and its passage.
CREATE TABLE delivery_question (
  delivery_token TEXT NOT NULL REFERENCES delivery ON DELETE CASCADE,
  id TEXT NOT NULL,
  position INTEGER NOT NULL,
  content TEXT NOT NULL,
  PRIMARY KEY (delivery_token, id)
);

CREATE TABLE delivery_file (
  delivery_token TEXT NOT NULL REFERENCES delivery ON DELETE CASCADE,
  file_id TEXT NOT NULL REFERENCES resource_file,
  PRIMARY KEY (delivery_token, file_id)
) WITHOUT ROWID;
CREATE INDEX delivery_file_by_file ON delivery_file (file_id);

CREATE TABLE student_delivery (
  token TEXT PRIMARY KEY,
  delivery_token TEXT NOT NULL REFERENCES delivery ON DELETE CASCADE,
  -- The account's id, or a guest's.
  student_id TEXT NOT NULL,
  account_id TEXT REFERENCES account ON DELETE CASCADE,
  guest_name TEXT,
  -- Proves the last answer of somebody whose session has just ended.
  user_token TEXT,
  -- All that is shuffled follows from it; no student learns it.
  seed TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'CREATED' CHECK (status IN ('CREATED', 'STARTED', 'ENDED')),
  place TEXT,
  marks TEXT NOT NULL DEFAULT '{"seen":[],"skipped":[],"flagged":[]}',
  started_at INTEGER,
  UNIQUE (delivery_token, student_id)
);
CREATE INDEX student_delivery_by_account ON student_delivery (account_id);

-- Attempts are only ever added; the last of a question counts.
CREATE TABLE attempt (
  seq INTEGER PRIMARY KEY,
  student_token TEXT NOT NULL REFERENCES student_delivery ON DELETE CASCADE,
  id TEXT NOT NULL,
  question_id TEXT NOT NULL,
  grade TEXT NOT NULL,
  response_time INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  answer TEXT NOT NULL,
  card TEXT,
  UNIQUE (student_token, id)
);
CREATE INDEX attempt_by_question ON attempt (student_token, question_id);

CREATE TABLE hand_score (
  attempt_seq INTEGER PRIMARY KEY REFERENCES attempt ON DELETE CASCADE,
  points REAL NOT NULL
);
