-- Parents have no account: a row says that an address has confirmed for a child.
CREATE TABLE parent (
  id TEXT PRIMARY KEY,
  student_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  email TEXT NOT NULL COLLATE NOCASE,
  name TEXT NOT NULL,
  UNIQUE (student_id, email)
) WITHOUT ROWID;

-- Keys are stored hashed. One that has run out stays, so that the teacher can send it again.
CREATE TABLE parent_invitation (
  key TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  student_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  email TEXT NOT NULL COLLATE NOCASE,
  ends_at INTEGER NOT NULL,
  UNIQUE (student_id, email)
) WITHOUT ROWID;
CREATE INDEX parent_invitation_by_class ON parent_invitation (class_id);
