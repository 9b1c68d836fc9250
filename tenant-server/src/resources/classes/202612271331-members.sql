-- Whoever has typed a name into a list may put that student into another one of theirs.
ALTER TABLE listed_student ADD COLUMN teacher_id TEXT REFERENCES account ON DELETE SET NULL;
UPDATE listed_student SET teacher_id = (
  SELECT class_teacher.account_id FROM class_student JOIN class_teacher USING (class_id)
  WHERE class_student.account_id = listed_student.account_id
    AND NOT EXISTS (SELECT 1 FROM co_teacher_code own
      WHERE own.class_id = class_teacher.class_id AND own.account_id = class_teacher.account_id)
  LIMIT 1);
CREATE INDEX listed_student_by_teacher ON listed_student (teacher_id);

-- Since when somebody belongs to a class: what they wrote to each other before is no matter of it.
ALTER TABLE class_student ADD COLUMN since INTEGER NOT NULL DEFAULT 0;
ALTER TABLE class_teacher ADD COLUMN since INTEGER NOT NULL DEFAULT 0;
