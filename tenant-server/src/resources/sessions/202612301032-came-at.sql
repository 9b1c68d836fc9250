-- When the member last came: guests who have left since belong to the class before.
ALTER TABLE class_session_member ADD COLUMN came_at INTEGER NOT NULL DEFAULT 0;
