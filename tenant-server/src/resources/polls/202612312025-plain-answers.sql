-- Rules about drafts and crowds had these.
ALTER TABLE poll_response DROP COLUMN given_time;
ALTER TABLE poll_response DROP COLUMN is_draft;
ALTER TABLE poll_response DROP COLUMN is_surplus;
ALTER TABLE poll_response DROP COLUMN guests_before;
