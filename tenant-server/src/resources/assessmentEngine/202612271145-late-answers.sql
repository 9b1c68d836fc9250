-- It reached the school after the end, so it counts only once the teacher has scored it.
ALTER TABLE attempt ADD COLUMN is_late INTEGER NOT NULL DEFAULT 0;
