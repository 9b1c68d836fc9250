CREATE TABLE class (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  code TEXT NOT NULL UNIQUE COLLATE NOCASE,
  roster_type_id TEXT NOT NULL,
  subject_id TEXT,
  education_level_id TEXT,
  start_date TEXT NOT NULL,
  end_date TEXT NOT NULL
) WITHOUT ROWID;

CREATE TABLE class_teacher (
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  PRIMARY KEY (account_id, class_id)
) WITHOUT ROWID;

CREATE TABLE class_student (
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  PRIMARY KEY (class_id, account_id)
) WITHOUT ROWID;

-- A grouping divides a class into groups; a class can have several.
CREATE TABLE grouping (
  id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT ''
) WITHOUT ROWID;

CREATE TABLE student_group (
  id TEXT PRIMARY KEY,
  grouping_id TEXT NOT NULL REFERENCES grouping ON DELETE CASCADE,
  position INTEGER NOT NULL,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT ''
) WITHOUT ROWID;

CREATE TABLE student_group_member (
  group_id TEXT NOT NULL REFERENCES student_group ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  PRIMARY KEY (group_id, account_id)
) WITHOUT ROWID;
