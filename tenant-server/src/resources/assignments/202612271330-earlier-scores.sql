-- Score and grading are of work that was given back since. They count again once the teacher has said so.
ALTER TABLE assignment_response ADD COLUMN earlier_score INTEGER NOT NULL DEFAULT 0;
