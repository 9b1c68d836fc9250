-- Polls from before there was this table: what lay in their lesson, or was their teacher's own.
INSERT OR IGNORE INTO poll_activity (activity_id, poll_id)
SELECT field.value, poll.id FROM poll, json_tree(poll.card) AS field
WHERE instr(poll.card, '"learningActivityId"') AND field.key = 'learningActivityId'
  AND EXISTS (SELECT 1 FROM learning_activity WHERE id = field.value)
  AND (EXISTS (SELECT 1 FROM lesson_activity WHERE activity_id = field.value AND lesson_id = poll.lesson_id)
    OR EXISTS (SELECT 1 FROM drive_entry WHERE object_id = field.value AND owner_id = poll.teacher_id));
