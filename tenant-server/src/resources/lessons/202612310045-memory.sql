-- What a lesson remembers of its changes may be gigabytes. It outlives the lesson, and goes bit by bit.
CREATE TABLE new_message (
  lesson_id TEXT NOT NULL,
  uid TEXT NOT NULL,
  revision INTEGER NOT NULL,
  applied_at INTEGER NOT NULL,
  page TEXT,
  written TEXT,
  PRIMARY KEY (lesson_id, uid)
) WITHOUT ROWID;
-- No page waits a month to send a message again. The computer's clock may once have been ahead.
INSERT INTO new_message SELECT lesson_id, uid, revision, applied_at, page, written FROM lesson_message
  WHERE applied_at > min((SELECT max(applied_at) FROM lesson_message), unixepoch() * 1000) - 30 * 86400000;
DROP TABLE lesson_message;
ALTER TABLE new_message RENAME TO lesson_message;
CREATE INDEX lesson_message_written ON lesson_message (lesson_id, revision) WHERE written IS NOT NULL;

CREATE TABLE new_removed (
  lesson_id TEXT NOT NULL,
  revision INTEGER NOT NULL,
  page TEXT NOT NULL,
  removed_at INTEGER NOT NULL,
  content TEXT NOT NULL,
  PRIMARY KEY (lesson_id, revision)
) WITHOUT ROWID;
-- It is kept for a day, and what is older may be gigabytes.
INSERT INTO new_removed SELECT lesson_id, revision, page, removed_at, content FROM lesson_removed
  WHERE removed_at > min((SELECT max(removed_at) FROM lesson_removed), unixepoch() * 1000) - 86400000;
DROP TABLE lesson_removed;
ALTER TABLE new_removed RENAME TO lesson_removed;
CREATE INDEX lesson_removed_by_time ON lesson_removed (removed_at);

-- Deleted lessons of which something is still to go.
CREATE TABLE deleted_lesson (id TEXT PRIMARY KEY) WITHOUT ROWID;
