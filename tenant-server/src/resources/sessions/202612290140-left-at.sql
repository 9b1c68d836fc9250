-- When the last of the teacher's pages has gone; 0 while one is there.
ALTER TABLE class_session ADD COLUMN left_at INTEGER NOT NULL DEFAULT 0;
