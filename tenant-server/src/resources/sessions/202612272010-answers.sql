-- Whoever presents a lesson with its notes and questions keeps them to the end, also when it is taken back meanwhile.
ALTER TABLE class_session ADD COLUMN has_answers INTEGER NOT NULL DEFAULT 0;
