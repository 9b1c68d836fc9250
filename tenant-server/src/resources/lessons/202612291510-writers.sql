-- How many bytes of each card and component each member of a group has brought to their lesson. Those without a writer's
-- name were there before. What is removed keeps its writers, as it may come back.
CREATE TABLE lesson_writer (
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  piece_id TEXT NOT NULL,
  writer TEXT NOT NULL,
  bytes REAL NOT NULL,
  PRIMARY KEY (lesson_id, piece_id, writer)
) WITHOUT ROWID;
