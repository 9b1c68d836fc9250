-- Owner, folder, name, properties and sharing are those of its entry in the drive, or of its lesson's.
-- A draft id is what the page called a record before it was saved: when the answer is lost, the next try finds it.
CREATE TABLE assessment (
  id TEXT PRIMARY KEY,
  lesson_id TEXT UNIQUE REFERENCES lesson ON DELETE CASCADE,
  draft_id TEXT UNIQUE,
  content TEXT NOT NULL
);

-- The section of a deleted card stays, for the deletion can be undone.
CREATE TABLE assessment_section (
  id TEXT PRIMARY KEY,
  assessment_id TEXT NOT NULL REFERENCES assessment ON DELETE CASCADE,
  card_id TEXT,
  draft_id TEXT,
  sort_seq INTEGER NOT NULL,
  content TEXT NOT NULL
);
CREATE INDEX assessment_section_in_order ON assessment_section (assessment_id, sort_seq);

CREATE TABLE passage (
  id TEXT PRIMARY KEY,
  assessment_id TEXT REFERENCES assessment ON DELETE CASCADE,
  bank_id TEXT,
  title TEXT NOT NULL,
  text TEXT NOT NULL,
  protected INTEGER NOT NULL,
  CHECK ((assessment_id IS NULL) <> (bank_id IS NULL))
);
CREATE INDEX passage_by_holder ON passage (assessment_id, bank_id);

CREATE TABLE question (
  id TEXT PRIMARY KEY,
  section_id TEXT REFERENCES assessment_section ON DELETE CASCADE,
  bank_id TEXT,
  draft_id TEXT,
  sort_seq INTEGER NOT NULL,
  passage_id TEXT REFERENCES passage ON DELETE SET NULL,
  protected INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  plain_text TEXT NOT NULL,
  content TEXT NOT NULL,
  CHECK ((section_id IS NULL) <> (bank_id IS NULL))
);
CREATE INDEX question_in_order ON question (section_id, bank_id, sort_seq);
CREATE INDEX question_by_passage ON question (passage_id);
