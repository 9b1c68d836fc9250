CREATE TABLE post (
  seq INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  author_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  verb TEXT NOT NULL CHECK (verb IN ('post', 'deliver', 'assign')),
  correlation_id TEXT NOT NULL DEFAULT '',
  is_private INTEGER NOT NULL DEFAULT 0,
  retracted INTEGER NOT NULL DEFAULT 0,
  -- That of an assignment is its start, which may lie ahead.
  posted_at INTEGER NOT NULL,
  modified_at INTEGER NOT NULL,
  text TEXT NOT NULL
);
CREATE INDEX post_by_author ON post (author_id, posted_at);

-- A class, a group and an assignee have their class beside them. The name serves once the member is gone, and the
-- post's time is repeated so that a feed is read along these indexes.
CREATE TABLE post_recipient (
  post_seq INTEGER NOT NULL REFERENCES post ON DELETE CASCADE,
  member_id TEXT NOT NULL,
  type TEXT NOT NULL CHECK (type IN ('SECTION', 'GROUP', 'STUDENT', 'PARENT', 'STAFF')),
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  name TEXT NOT NULL,
  position INTEGER NOT NULL,
  posted_at INTEGER NOT NULL,
  PRIMARY KEY (post_seq, member_id)
) WITHOUT ROWID;
CREATE INDEX post_recipient_by_member ON post_recipient (member_id, posted_at, post_seq);
CREATE INDEX post_recipient_by_class ON post_recipient (class_id, posted_at, post_seq);

CREATE TRIGGER post_without_recipients AFTER DELETE ON post_recipient
WHEN NOT EXISTS (SELECT 1 FROM post_recipient WHERE post_seq = old.post_seq)
BEGIN
  DELETE FROM post WHERE seq = old.post_seq;
END;

-- The id is that of a file, of an item's object, or of what was delivered. A link's file is its picture.
CREATE TABLE post_attachment (
  post_seq INTEGER NOT NULL REFERENCES post ON DELETE CASCADE,
  id TEXT NOT NULL,
  position INTEGER NOT NULL,
  type TEXT NOT NULL,
  title TEXT NOT NULL,
  description TEXT NOT NULL,
  url TEXT NOT NULL,
  file_id TEXT REFERENCES resource_file,
  -- Whether the post's readers may open it.
  is_open INTEGER NOT NULL,
  due_at INTEGER,
  PRIMARY KEY (post_seq, id)
) WITHOUT ROWID;
CREATE INDEX post_attachment_by_id ON post_attachment (id);
CREATE INDEX post_attachment_by_file ON post_attachment (file_id) WHERE file_id IS NOT NULL;

CREATE TABLE post_comment (
  seq INTEGER PRIMARY KEY AUTOINCREMENT,
  id TEXT NOT NULL UNIQUE,
  post_seq INTEGER NOT NULL REFERENCES post ON DELETE CASCADE,
  author_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  retracted INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  text TEXT NOT NULL
);
CREATE INDEX post_comment_by_post ON post_comment (post_seq);
CREATE INDEX post_comment_by_author ON post_comment (author_id);
