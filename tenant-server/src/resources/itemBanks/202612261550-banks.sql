-- Owner, folder, name, properties and sharing are those of its entry in the drive.
-- The draft id is what the page called the bank before it was saved: when the answer is lost, the next try finds it.
CREATE TABLE activity_bank (
  id TEXT PRIMARY KEY,
  draft_id TEXT UNIQUE
);
