-- Of an answer with long texts, lists read the beginnings: nobody has to go through a whole class's essays to count them.
CREATE TABLE answer_beginning (
  attempt_seq INTEGER PRIMARY KEY REFERENCES attempt ON DELETE CASCADE,
  beginning TEXT NOT NULL
);
-- What is stored already and shorter than these burdens no list.
INSERT INTO answer_beginning
SELECT seq, json_object('answer', substr(answer ->> 'answer', 1, 300))
FROM attempt WHERE octet_length(answer) > 1000 AND answer LIKE '{"answer":%';
INSERT INTO answer_beginning
SELECT seq, json_object('answers', (
  SELECT json_group_array(json_replace(value, '$.answer', substr(value ->> 'answer', 1, 50)))
  FROM json_each(answer, '$.answers')
))
FROM attempt WHERE octet_length(answer) > 5000 AND answer LIKE '{"answers":%';
