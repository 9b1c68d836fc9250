-- A teacher's live session, with a class or ad hoc. It runs once it has started, and ends with its row.
CREATE TABLE class_session (
  token TEXT PRIMARY KEY,
  code TEXT NOT NULL COLLATE NOCASE,
  teacher_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  started_at INTEGER,
  state TEXT CHECK (state IN ('PAUSE', 'RESUME'))
) WITHOUT ROWID;
CREATE INDEX class_session_by_code ON class_session (code);
CREATE INDEX class_session_by_teacher ON class_session (teacher_id);

-- Who is "away" comes back with the same token; who is "removed" has to join again.
CREATE TABLE class_session_member (
  user_token TEXT PRIMARY KEY,
  session_token TEXT NOT NULL REFERENCES class_session ON DELETE CASCADE,
  presence TEXT NOT NULL DEFAULT 'here' CHECK (presence IN ('here', 'away', 'removed')),
  mode TEXT NOT NULL,
  user_name TEXT NOT NULL,
  device_name TEXT NOT NULL,
  device_type TEXT NOT NULL,
  account_id TEXT REFERENCES account ON DELETE CASCADE,
  student_id TEXT REFERENCES account ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX class_session_member_by_session ON class_session_member (session_token);
