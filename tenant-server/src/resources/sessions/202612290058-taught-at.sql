-- When a teacher's page was last opened on it: of several sessions with a class, the latest is where it is taught now.
ALTER TABLE class_session ADD COLUMN taught_at INTEGER NOT NULL DEFAULT 0;
