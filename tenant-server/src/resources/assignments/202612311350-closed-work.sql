-- Work that was only begun when its assignment was closed could never get a score, and kept none that it had.
UPDATE assignment_response SET
  (submitted_at, first_submitted_at) =
    (SELECT closed_at, coalesce(first_submitted_at, closed_at) FROM assignment_tracker WHERE id = tracker_id),
  status = 'COMPLETED',
  earlier_score = 0
WHERE coalesce(group_response_id, id) IN (
  SELECT work.id FROM assignment_response work JOIN assignment_tracker tracker ON tracker.id = tracker_id
  WHERE closed_at IS NOT NULL AND status = 'OPENED' AND group_response_id IS NULL AND (
    first_submitted_at IS NOT NULL
    OR text NOT IN ('', '<p></p>')
    OR EXISTS (SELECT 1 FROM drive_entry WHERE parent_id = folder_id AND deleted = 0)
    OR EXISTS (SELECT 1 FROM attempt JOIN student_delivery sitter ON sitter.token = student_token
      JOIN assignment_assessment held USING (delivery_token)
      WHERE held.tracker_id = tracker.id AND student_id = work.account_id)
  )
);
