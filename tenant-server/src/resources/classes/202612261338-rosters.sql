-- What parents type into their app. It opens nothing here.
ALTER TABLE class ADD COLUMN invite_code TEXT NOT NULL DEFAULT '';
UPDATE class SET invite_code = hex(randomblob(5));
ALTER TABLE class ADD COLUMN school_id TEXT;

-- The first teacher runs sessions under the class's code, every further one under a code of their own.
CREATE TABLE co_teacher_code (
  code TEXT PRIMARY KEY COLLATE NOCASE,
  account_id TEXT NOT NULL,
  class_id TEXT NOT NULL,
  UNIQUE (account_id, class_id),
  FOREIGN KEY (account_id, class_id) REFERENCES class_teacher ON DELETE CASCADE
) WITHOUT ROWID;

-- The accounts that a teacher has made by typing a name into a class list.
CREATE TABLE listed_student (
  account_id TEXT PRIMARY KEY REFERENCES account ON DELETE CASCADE
) WITHOUT ROWID;

CREATE TABLE google_class (
  class_id TEXT PRIMARY KEY REFERENCES class ON DELETE CASCADE,
  course_id TEXT NOT NULL UNIQUE
) WITHOUT ROWID;

CREATE INDEX class_teacher_by_class ON class_teacher (class_id);
CREATE INDEX class_student_by_account ON class_student (account_id);
CREATE INDEX grouping_by_class ON grouping (class_id);
CREATE INDEX student_group_by_grouping ON student_group (grouping_id);
CREATE INDEX student_group_member_by_account ON student_group_member (account_id);
CREATE INDEX class_session_by_class ON class_session (class_id);
