-- From how many devices guests without a listed name were there when the member first came.
ALTER TABLE class_session_member ADD COLUMN devices_before INTEGER NOT NULL DEFAULT 0;
