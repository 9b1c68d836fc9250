-- One row: when the school's server last ran.
CREATE TABLE school_pulse (
  id INTEGER PRIMARY KEY CHECK (id = 1),
  beaten_at INTEGER NOT NULL
);
