-- How often something was clicked on a day; who clicked isn't kept.
CREATE TABLE click_count (
  day TEXT NOT NULL,
  event_id TEXT NOT NULL,
  metadata TEXT NOT NULL,
  count INTEGER NOT NULL,
  PRIMARY KEY (day, event_id, metadata)
) WITHOUT ROWID;
