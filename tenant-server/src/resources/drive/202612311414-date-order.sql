-- By date, folders stand among the rest. The second index comes back by itself.
DROP INDEX drive_entry_by_date;
CREATE INDEX drive_entry_by_date ON drive_entry (parent_id, deleted, updated_at);
DROP INDEX IF EXISTS drive_entry_by_shelf_date;
