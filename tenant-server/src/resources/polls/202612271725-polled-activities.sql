-- The activities on a poll's card, as far as its teacher could open them.
CREATE TABLE poll_activity (
  activity_id TEXT NOT NULL REFERENCES learning_activity ON DELETE CASCADE,
  poll_id TEXT NOT NULL REFERENCES poll (id) ON DELETE CASCADE,
  PRIMARY KEY (activity_id, poll_id)
) WITHOUT ROWID;
CREATE INDEX poll_activity_by_poll ON poll_activity (poll_id);
