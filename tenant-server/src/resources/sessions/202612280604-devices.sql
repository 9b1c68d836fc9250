-- A user token names a place in a session. What proves its learner is the secret of a device, whose hash stands here.
CREATE TABLE class_session_device (
  id INTEGER PRIMARY KEY,
  user_token TEXT NOT NULL REFERENCES class_session_member ON DELETE CASCADE,
  device TEXT NOT NULL,
  -- Who was signed in there: a new password ends what came by the old one.
  account_id TEXT REFERENCES account ON DELETE CASCADE,
  has_left INTEGER NOT NULL DEFAULT 0,
  UNIQUE (user_token, device)
);
CREATE INDEX class_session_device_by_device ON class_session_device (device);
CREATE INDEX class_session_device_by_account ON class_session_device (account_id);
ALTER TABLE class_session_member ADD COLUMN wanted_at INTEGER;
-- Nobody could prove these places, so their learners join again.
DELETE FROM class_session_member WHERE mode = 'learner';

-- What proved the last answer of a guest whose session has just ended.
ALTER TABLE student_delivery DROP COLUMN user_token;
ALTER TABLE student_delivery ADD COLUMN device TEXT;
