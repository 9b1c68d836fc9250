-- What a teacher has written stays with the class once the account is gone: it then has only a name.
DROP TRIGGER post_without_recipients;

CREATE TABLE new_post (
  seq INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  author_id TEXT REFERENCES account ON DELETE CASCADE,
  former_author TEXT CHECK (coalesce(author_id, former_author) NOT NULL),
  verb TEXT NOT NULL CHECK (verb IN ('post', 'deliver', 'assign')),
  correlation_id TEXT NOT NULL DEFAULT '',
  is_private INTEGER NOT NULL DEFAULT 0,
  retracted INTEGER NOT NULL DEFAULT 0,
  -- That of an assignment is its start, which may lie ahead.
  posted_at INTEGER NOT NULL,
  modified_at INTEGER NOT NULL,
  text TEXT NOT NULL
);
INSERT INTO new_post
SELECT seq, id, author_id, NULL, verb, correlation_id, is_private, retracted, posted_at, modified_at, text FROM post;
DROP TABLE post;
ALTER TABLE new_post RENAME TO post;
CREATE INDEX post_by_author ON post (author_id, posted_at);

CREATE TABLE new_post_comment (
  seq INTEGER PRIMARY KEY AUTOINCREMENT,
  id TEXT NOT NULL UNIQUE,
  post_seq INTEGER NOT NULL REFERENCES post ON DELETE CASCADE,
  author_id TEXT REFERENCES account ON DELETE CASCADE,
  former_author TEXT CHECK (coalesce(author_id, former_author) NOT NULL),
  retracted INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  text TEXT NOT NULL
);
INSERT INTO new_post_comment
SELECT seq, id, post_seq, author_id, NULL, retracted, created_at, text FROM post_comment;
DROP TABLE post_comment;
ALTER TABLE new_post_comment RENAME TO post_comment;
CREATE INDEX post_comment_by_post ON post_comment (post_seq);
CREATE INDEX post_comment_by_author ON post_comment (author_id);

CREATE TRIGGER post_without_recipients AFTER DELETE ON post_recipient
WHEN NOT EXISTS (SELECT 1 FROM post_recipient WHERE post_seq = old.post_seq)
BEGIN
  DELETE FROM post WHERE seq = old.post_seq;
END;
