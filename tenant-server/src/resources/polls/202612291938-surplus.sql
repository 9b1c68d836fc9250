-- One person may have given many such answers, so they make room on the board for the others.
ALTER TABLE poll_response ADD COLUMN is_surplus INTEGER NOT NULL DEFAULT 0 CHECK (is_surplus IN (0, 1));
