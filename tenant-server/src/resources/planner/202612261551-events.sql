-- An event or a whole series. Its times are ISO 8601 texts in UTC, those of an all-day event only days.
CREATE TABLE planner_event (
  id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  title TEXT NOT NULL,
  starts TEXT NOT NULL,
  ends TEXT NOT NULL,
  time_zone TEXT NOT NULL,
  is_public INTEGER NOT NULL,
  -- The object of a drive entry. The event outlives it.
  item_id TEXT,
  rule TEXT,
  -- The starts that the series leaves out, as a JSON list.
  exceptions TEXT NOT NULL DEFAULT '[]',
  -- An occurrence that was changed by itself: its series, and its former start.
  head_id TEXT REFERENCES planner_event ON DELETE CASCADE,
  recurrence_id INTEGER
) WITHOUT ROWID;
CREATE INDEX planner_event_by_class ON planner_event (class_id, starts);
CREATE INDEX planner_event_by_head ON planner_event (head_id) WHERE head_id IS NOT NULL;
