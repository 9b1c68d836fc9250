-- Owner, folder, name, properties and rights are those of the activity's entry in the drive.
CREATE TABLE learning_activity (
  id TEXT PRIMARY KEY,
  type TEXT NOT NULL,
  theme TEXT NOT NULL,
  metadata TEXT NOT NULL,
  background_id TEXT,
  items TEXT NOT NULL
);

-- The activities that were put into a lesson by somebody who could read them.
CREATE TABLE lesson_activity (
  activity_id TEXT NOT NULL REFERENCES learning_activity ON DELETE CASCADE,
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  PRIMARY KEY (activity_id, lesson_id)
) WITHOUT ROWID;
CREATE INDEX lesson_activity_by_lesson ON lesson_activity (lesson_id);
