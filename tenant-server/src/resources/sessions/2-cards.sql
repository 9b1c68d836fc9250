-- The card that presenters last showed to all learners, to a group, or to one learner; later ones have higher ids.
CREATE TABLE class_session_card (
  id INTEGER PRIMARY KEY,
  session_token TEXT NOT NULL REFERENCES class_session ON DELETE CASCADE,
  address TEXT NOT NULL UNIQUE,
  message_id TEXT,
  card TEXT NOT NULL
);
CREATE INDEX class_session_card_by_session ON class_session_card (session_token);
