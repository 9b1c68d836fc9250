-- The browser at which a class is taught tells the board from a laptop that lies open elsewhere. A browser holds one sign-in.
ALTER TABLE class_session ADD COLUMN browser TEXT;
ALTER TABLE session ADD COLUMN browser TEXT;
ALTER TABLE class_session DROP COLUMN signed_out;
