-- What requests were answered that have changed something, for a day: a request that comes again gets it once more.
CREATE TABLE kept_answer (
  -- Ascends with the time.
  id INTEGER PRIMARY KEY,
  request TEXT NOT NULL UNIQUE,
  -- Sealed, as some answers hold secrets.
  answer TEXT NOT NULL,
  kept_at INTEGER NOT NULL
);
