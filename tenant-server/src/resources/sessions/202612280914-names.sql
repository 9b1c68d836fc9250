-- However many have joined a session, whoever comes next finds their own place at once.
ALTER TABLE class_session_member ADD COLUMN folded_name TEXT NOT NULL DEFAULT '';
UPDATE class_session_member SET folded_name = fold_case(user_name);
CREATE INDEX class_session_member_by_name ON class_session_member (session_token, folded_name);
CREATE INDEX class_session_member_by_student ON class_session_member (student_id);
DROP INDEX class_session_member_by_session;
