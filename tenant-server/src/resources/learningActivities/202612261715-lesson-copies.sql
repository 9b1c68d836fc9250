-- Made for the copy of a lesson: it lies in no drive, and goes with the last lesson that holds it.
ALTER TABLE learning_activity ADD COLUMN is_lesson_part INTEGER NOT NULL DEFAULT 0;
