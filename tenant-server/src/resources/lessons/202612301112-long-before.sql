-- Lessons that were long before their length was bounded: what lay in them counts as given, so that their students can go on.
INSERT OR IGNORE INTO lesson_writer
SELECT lesson_id, lesson_id, '', total(bytes) FROM (
  SELECT lesson_id, octet_length(content) AS bytes FROM card
  UNION ALL
  SELECT lesson_id, octet_length(component.content) FROM component JOIN card ON card.id = card_id
) GROUP BY lesson_id HAVING total(bytes) > 5000000;
