-- How many guests had come to the session before the one who has answered.
ALTER TABLE poll_response ADD COLUMN guests_before INTEGER;
