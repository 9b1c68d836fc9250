CREATE TABLE standard_set (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL
) STRICT;

CREATE TABLE standard_subset (
  id TEXT PRIMARY KEY,
  set_id TEXT NOT NULL REFERENCES standard_set ON DELETE CASCADE,
  title TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  creator TEXT NOT NULL DEFAULT '',
  -- Whether the school offers it to its teachers.
  selected INTEGER NOT NULL DEFAULT 1
) STRICT;
CREATE INDEX standard_subset_by_set ON standard_subset (set_id);

CREATE TABLE standard_item (
  id TEXT PRIMARY KEY,
  subset_id TEXT NOT NULL REFERENCES standard_subset ON DELETE CASCADE,
  code TEXT NOT NULL,
  alt_code TEXT NOT NULL DEFAULT '',
  wording TEXT NOT NULL,
  section_name TEXT NOT NULL DEFAULT '',
  active INTEGER NOT NULL DEFAULT 1,
  subject_id TEXT NOT NULL DEFAULT '',
  language_id TEXT NOT NULL DEFAULT '',
  -- A JSON list.
  education_level_ids TEXT NOT NULL DEFAULT '[]'
) STRICT;
CREATE INDEX standard_item_by_subset ON standard_item (subset_id);
