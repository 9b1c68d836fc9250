CREATE TABLE role (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL UNIQUE COLLATE NOCASE,
  updated_at INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;

CREATE TABLE role_permission (
  role_id TEXT NOT NULL REFERENCES role ON DELETE CASCADE,
  code TEXT NOT NULL,
  PRIMARY KEY (role_id, code)
) WITHOUT ROWID;

CREATE TABLE account_role (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  role_id TEXT NOT NULL REFERENCES role,
  PRIMARY KEY (account_id, role_id)
) WITHOUT ROWID;
CREATE INDEX account_role_by_role ON account_role (role_id);

-- Withheld although a role grants them. Those granted beside the roles are in account_permission.
CREATE TABLE account_exclude (
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  code TEXT NOT NULL,
  PRIMARY KEY (account_id, code)
) WITHOUT ROWID;

-- Their permissions are among the school's basics.
INSERT INTO role (id, name) VALUES
  ('7d1c0a52e6b34f0c8a41d5b9c2e7f301', 'Teacher'),
  ('7d1c0a52e6b34f0c8a41d5b9c2e7f302', 'Student'),
  ('7d1c0a52e6b34f0c8a41d5b9c2e7f303', 'Administrator');

INSERT INTO account_role (account_id, role_id)
SELECT account.id, role.id FROM account JOIN role ON role.name = CASE
  WHEN type = 'STUDENT' THEN 'Student'
  WHEN 3 = (
    SELECT count(*) FROM account_permission
    WHERE account_id = account.id AND code IN ('USER_MANAGE', 'ROLE_CRUD', 'TENANT_CONFIGURATION_ADMIN')
  ) THEN 'Administrator'
  ELSE 'Teacher'
END;

-- Only what the role doesn't grant stays the account's own.
DELETE FROM account_permission
WHERE account_id IN (SELECT account_id FROM account_role JOIN role ON id = role_id WHERE name = 'Administrator')
  OR code IN (
    'LESSON_ACCESS', 'ASSESSMENT_ACCESS', 'CLASS_MANAGE', 'TEACHER_ASSIGNMENT_ACCESS', 'ITEM_BANK_ACCESS',
    'RUBRIC_ACCESS', 'BADGE_ACCESS', 'COMMUNITY_SHARE', 'MICRO_COMMUNITY_MANAGE', 'STUDENT_CLASS_JOIN',
    'STUDENT_ASSIGNMENT_ACCESS'
  );
