-- Set by an import, and not changed since. Only such a password does a later import replace.
ALTER TABLE account ADD COLUMN has_start_password INTEGER NOT NULL DEFAULT 0;

ALTER TABLE user_import ADD COLUMN unchanged INTEGER NOT NULL DEFAULT 0;

CREATE TABLE user_import_change (
  job_id TEXT NOT NULL REFERENCES user_import ON DELETE CASCADE,
  row_number INTEGER NOT NULL,
  -- JSON records of the account by column, without its password.
  before TEXT NOT NULL,
  after TEXT NOT NULL,
  has_new_password INTEGER NOT NULL,
  PRIMARY KEY (job_id, row_number)
) WITHOUT ROWID;
