-- Of a group, any member may have done so, and for a student a teacher.
ALTER TABLE assignment_response ADD COLUMN submitted_by TEXT REFERENCES account ON DELETE SET NULL;
