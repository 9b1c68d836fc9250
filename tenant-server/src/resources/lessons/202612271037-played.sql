-- What a class has only played with, until its session ends: each component as the lesson has it, and as playing left it.
CREATE TABLE lesson_played (
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  component_id TEXT NOT NULL,
  content TEXT NOT NULL,
  PRIMARY KEY (lesson_id, component_id)
) WITHOUT ROWID;
