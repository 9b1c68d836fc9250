-- Counts what lies in a drive without reading its long texts.
CREATE INDEX drive_entry_by_root ON drive_entry (root_id, deleted);
