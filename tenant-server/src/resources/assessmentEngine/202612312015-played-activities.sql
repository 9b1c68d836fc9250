-- The activities on its questions' cards, as far as whoever delivered it could open them.
CREATE TABLE delivery_activity (
  delivery_token TEXT NOT NULL REFERENCES delivery ON DELETE CASCADE,
  activity_id TEXT NOT NULL REFERENCES learning_activity ON DELETE CASCADE,
  PRIMARY KEY (activity_id, delivery_token)
) WITHOUT ROWID;
CREATE INDEX delivery_activity_by_delivery ON delivery_activity (delivery_token);
