-- When the student gave the answer, by the same measure as response_time, which is when it came. A draft was never submitted:
-- the poll's end took it as it was, and this is when it was written. Older answers were given when they came.
ALTER TABLE poll_response ADD COLUMN given_time INTEGER;
ALTER TABLE poll_response ADD COLUMN is_draft INTEGER NOT NULL DEFAULT 0 CHECK (is_draft IN (0, 1));
