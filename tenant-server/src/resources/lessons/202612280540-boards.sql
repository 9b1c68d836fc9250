-- What those who present or preview a lesson have done to it, beside the lesson as it is written.
CREATE TABLE lesson_board (
  id INTEGER PRIMARY KEY,
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  -- What its pages call it. None once it is over.
  name TEXT,
  -- The class session in which it came.
  tracker_id TEXT REFERENCES session_tracker ON DELETE CASCADE
);
CREATE UNIQUE INDEX lesson_board_by_name ON lesson_board (lesson_id, account_id, name);
CREATE INDEX lesson_board_by_account ON lesson_board (account_id);
CREATE INDEX lesson_board_by_tracker ON lesson_board (tracker_id);

CREATE TABLE lesson_board_change (
  board_id INTEGER NOT NULL REFERENCES lesson_board ON DELETE CASCADE,
  component_id TEXT NOT NULL,
  content TEXT NOT NULL,
  PRIMARY KEY (board_id, component_id)
) WITHOUT ROWID;

-- Lessons that are being played with are again as they were written. What was typed since then stays, and copies with it.
DELETE FROM component WHERE id IN (
  SELECT own.id FROM lesson_played played JOIN component own ON own.id = component_id
  WHERE played.content ->> '$.was' IS NULL AND own.content -> '$.blob' = played.content -> '$.became.blob'
);
UPDATE component
  SET content = json_set(
    json_patch(component.content, json_object('ordinal', played.content ->> '$.was.ordinal')),
    '$.styles', json(played.content -> '$.was.styles')
  )
  FROM lesson_played played
  WHERE component_id = component.id AND played.content ->> '$.was' IS NOT NULL AND played.content ->> '$.became' IS NOT NULL;
INSERT OR IGNORE INTO component (id, card_id, position, type, content)
  SELECT component_id, content ->> '$.cardId', (content ->> '$.index') - 0.5, content ->> '$.was.type',
    json_remove(content -> '$.was', '$.id', '$.type')
  FROM lesson_played
  WHERE content ->> '$.was' IS NOT NULL AND content ->> '$.became' IS NULL
    AND content ->> '$.cardId' IN (SELECT id FROM card);
UPDATE component SET position = sorted.place
  FROM (
    SELECT id, row_number() OVER (PARTITION BY card_id ORDER BY position) - 1 AS place FROM component
    WHERE card_id IN (SELECT content ->> '$.cardId' FROM lesson_played)
  ) sorted
  WHERE sorted.id = component.id;
DROP TABLE lesson_played;
