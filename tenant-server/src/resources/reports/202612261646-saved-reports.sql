-- The criteria keep the names of what they list. Figures are never stored.
CREATE TABLE saved_report (
  position INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  owner_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  name TEXT NOT NULL,
  report_type TEXT NOT NULL,
  criteria TEXT NOT NULL,
  created_at INTEGER NOT NULL
);
CREATE INDEX saved_report_by_owner ON saved_report (owner_id);
