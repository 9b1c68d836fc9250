-- One row: the school that this store belongs to. Its id has the form of every other id.
CREATE TABLE school (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL
) WITHOUT ROWID;

INSERT INTO school (id, name) VALUES (
  lower(
    hex(randomblob(6)) || '4' || substr(hex(randomblob(2)), 2) ||
    substr('89ab', 1 + (random() & 3), 1) || substr(hex(randomblob(8)), 2)
  ),
  'My School'
);
