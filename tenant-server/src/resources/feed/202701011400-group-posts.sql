-- Who was in a group when a post was written to it: they keep it when the groups are made anew.
CREATE TABLE post_group_member (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  group_id TEXT NOT NULL,
  post_seq INTEGER NOT NULL,
  PRIMARY KEY (account_id, group_id, post_seq),
  FOREIGN KEY (post_seq, group_id) REFERENCES post_recipient (post_seq, member_id) ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX post_group_member_by_recipient ON post_group_member (post_seq, group_id);
INSERT INTO post_group_member
SELECT account_id, group_id, post_seq FROM post_recipient JOIN student_group_member ON group_id = member_id;
