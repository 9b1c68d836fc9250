-- A class gets the assessments of its homework with that, and not when it was planned.
UPDATE delivery SET delivered_at = (
  SELECT start_date FROM assignment_assessment held JOIN assignment_tracker ON id = held.tracker_id
  WHERE delivery_token = token
) WHERE token IN (SELECT delivery_token FROM assignment_assessment);
