-- Written row by row, so that a job that is interrupted still tells how far it has come.
CREATE TABLE user_import (
  job_id TEXT PRIMARY KEY REFERENCES job ON DELETE CASCADE,
  type_id TEXT NOT NULL,
  added INTEGER NOT NULL DEFAULT 0,
  changed INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;

CREATE TABLE user_import_error (
  job_id TEXT NOT NULL REFERENCES user_import ON DELETE CASCADE,
  row_number INTEGER NOT NULL,
  -- A JSON list of keys.
  reasons TEXT NOT NULL,
  -- Without its password.
  record TEXT NOT NULL,
  PRIMARY KEY (job_id, row_number)
) WITHOUT ROWID;
