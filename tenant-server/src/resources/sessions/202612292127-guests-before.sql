-- How many guests had come to the session before, whatever their devices.
ALTER TABLE class_session_member ADD COLUMN guests_before INTEGER NOT NULL DEFAULT 0;
