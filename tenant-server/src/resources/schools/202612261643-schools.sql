-- The schools at which people teach. The first has the id and the name of `school`, to which the store belongs.
CREATE TABLE listed_school (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  city TEXT NOT NULL DEFAULT '',
  postal_code TEXT NOT NULL DEFAULT ''
) WITHOUT ROWID;

INSERT INTO listed_school (id, name) SELECT id, name FROM school;

CREATE TRIGGER school_renamed AFTER UPDATE OF name ON school BEGIN
  UPDATE listed_school SET name = new.name WHERE id = new.id;
END;

-- People choose their schools themselves, so a row grants no right.
CREATE TABLE account_school (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  school_id TEXT NOT NULL REFERENCES listed_school ON DELETE CASCADE,
  PRIMARY KEY (account_id, school_id)
) WITHOUT ROWID;

CREATE INDEX account_school_school ON account_school (school_id);
