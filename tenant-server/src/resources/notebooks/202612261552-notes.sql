-- The sections of a notebook and their pages. A notebook itself is only its entry in the drive.
CREATE TABLE note (
  id TEXT PRIMARY KEY,
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  -- None for a section.
  section_id TEXT REFERENCES note ON DELETE CASCADE,
  position INTEGER NOT NULL,
  name TEXT NOT NULL,
  components TEXT NOT NULL
);
CREATE INDEX note_by_entry ON note (entry_id);
CREATE INDEX note_by_section ON note (section_id);
