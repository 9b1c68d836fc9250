-- Work that goes on after its request has been answered.
CREATE TABLE job (
  id TEXT PRIMARY KEY,
  owner_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  kind TEXT NOT NULL,
  file_name TEXT NOT NULL,
  status TEXT NOT NULL CHECK (status IN ('running', 'completed', 'completed_with_errors', 'failed')),
  -- What it works on, as JSON, and its own copy of the upload. Both go when it ends.
  input TEXT,
  file_id TEXT REFERENCES resource_file,
  -- How often it has begun.
  runs INTEGER NOT NULL DEFAULT 0,
  result TEXT NOT NULL DEFAULT '{}',
  reasons TEXT NOT NULL DEFAULT '[]',
  started_at INTEGER NOT NULL,
  ended_at INTEGER
);
CREATE INDEX job_by_owner ON job (owner_id);
