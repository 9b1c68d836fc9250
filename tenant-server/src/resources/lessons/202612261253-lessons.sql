-- Owner, folder, name, properties and sharing are those of the lesson's entry in the drive.
CREATE TABLE lesson (
  id TEXT PRIMARY KEY,
  revision INTEGER NOT NULL DEFAULT 0,
  theme_id TEXT,
  content TEXT NOT NULL
);
CREATE INDEX lesson_by_theme ON lesson (theme_id);

CREATE TABLE card (
  id TEXT PRIMARY KEY,
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  teacher_card_id TEXT,
  ordinal INTEGER NOT NULL,
  content TEXT NOT NULL
);
CREATE INDEX card_by_lesson ON card (lesson_id, ordinal);

CREATE TABLE component (
  id TEXT PRIMARY KEY,
  card_id TEXT NOT NULL REFERENCES card ON DELETE CASCADE,
  position INTEGER NOT NULL,
  type TEXT NOT NULL,
  content TEXT NOT NULL
);
CREATE INDEX component_by_card ON component (card_id, position);

-- A page sends a message again when it hasn't heard the echo.
CREATE TABLE lesson_message (
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  uid TEXT NOT NULL,
  revision INTEGER NOT NULL,
  applied_at INTEGER NOT NULL,
  PRIMARY KEY (lesson_id, uid)
) WITHOUT ROWID;
