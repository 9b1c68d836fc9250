-- A colleague's lesson is presented on a copy, to which the session comes back.
ALTER TABLE delivered_lesson ADD COLUMN copy_id TEXT;
