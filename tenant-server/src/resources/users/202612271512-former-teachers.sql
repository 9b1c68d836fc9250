-- What a class keeps of a teacher whose account is gone was still that teacher's.
ALTER TABLE session_tracker ADD COLUMN former_teacher TEXT;
ALTER TABLE poll ADD COLUMN former_teacher TEXT;
ALTER TABLE delivery ADD COLUMN former_teacher TEXT;
ALTER TABLE assignment_tracker ADD COLUMN former_teacher TEXT;
