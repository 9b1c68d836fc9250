-- The web application opens a session with every teacher's page. Until somebody joins it or something runs in it, it is idle.
ALTER TABLE session_tracker ADD COLUMN is_idle INTEGER NOT NULL DEFAULT 0;
UPDATE session_tracker SET is_idle = 1
  WHERE class_id IS NULL
    AND NOT EXISTS (SELECT 1 FROM delivered_lesson WHERE tracker_id = session_tracker.id)
    AND NOT EXISTS (SELECT 1 FROM poll WHERE tracker_id = session_tracker.id)
    AND id NOT IN (SELECT tracker_id FROM delivery WHERE tracker_id IS NOT NULL)
    AND NOT EXISTS (
      SELECT 1 FROM class_session JOIN class_session_member ON session_token = token
      WHERE tracker_id = session_tracker.id AND mode = 'learner');
