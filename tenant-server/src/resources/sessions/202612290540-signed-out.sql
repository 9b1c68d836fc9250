-- Whether the teacher of a running session has signed out, and isn't awaited.
ALTER TABLE class_session ADD COLUMN signed_out INTEGER NOT NULL DEFAULT 0;
