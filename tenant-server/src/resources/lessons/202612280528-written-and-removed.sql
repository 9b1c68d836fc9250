-- Which page has sent a message, and the cards and components that it has written on.
ALTER TABLE lesson_message ADD COLUMN page TEXT;
ALTER TABLE lesson_message ADD COLUMN written TEXT;
CREATE INDEX lesson_message_written ON lesson_message (lesson_id, revision) WHERE written IS NOT NULL;

-- For a day: the messages that bring back what one has removed, for whoever was writing on it meanwhile.
CREATE TABLE lesson_removed (
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  revision INTEGER NOT NULL,
  page TEXT NOT NULL,
  removed_at INTEGER NOT NULL,
  content TEXT NOT NULL,
  PRIMARY KEY (lesson_id, revision)
) WITHOUT ROWID;
CREATE INDEX lesson_removed_by_time ON lesson_removed (removed_at);
