-- What was written by hand before a class is in the lesson from now on: of each card, what its latest class has left there.
WITH ink AS (
  SELECT component_id AS id, board_id, card.id AS card_id, change.content -> '$.became' AS component
  FROM lesson_board_change change
    JOIN lesson_board board ON board.id = board_id
    JOIN card ON card.id = change.content ->> '$.cardId' AND card.lesson_id = board.lesson_id
  WHERE change.content ->> '$.was' IS NULL AND change.content ->> '$.became.type' IN ('scribble', 'highlight')
    AND ifnull(name, 'class') = 'class'
), latest AS (
  SELECT card_id, max(board_id) AS board_id FROM ink GROUP BY card_id
)
INSERT OR IGNORE INTO component (id, card_id, position, type, content)
  SELECT id, card_id,
    (SELECT ifnull(max(position), -1) FROM component present WHERE present.card_id = ink.card_id)
      + row_number() OVER (PARTITION BY card_id ORDER BY component ->> '$.ordinal', id),
    iif(component ->> '$.type' = 'scribble', 'a640e53faf7443b5aacef7a8bb7453bd', '30434a470bf84d0a83e56dbc7b0fd752'),
    json_remove(component, '$.id', '$.type')
  FROM ink JOIN latest USING (card_id, board_id);

-- Pages that are open meanwhile load these lessons again.
UPDATE lesson SET revision = revision + 1 WHERE id IN (SELECT lesson_id FROM lesson_board);

DROP TABLE lesson_board_change;
DROP TABLE lesson_board;

-- What those who present or preview a lesson have played with, beside the lesson as it is written.
CREATE TABLE lesson_board (
  -- Never that of an earlier one.
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  lesson_id TEXT NOT NULL REFERENCES lesson ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
  -- What its pages call it.
  name TEXT NOT NULL,
  -- The class session that plays.
  tracker_id TEXT REFERENCES session_tracker ON DELETE SET NULL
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
