-- What a teacher had deleted from the card that showed a poll's answers, once that card is gone.
CREATE TABLE poll_withheld (
  response_id TEXT PRIMARY KEY REFERENCES poll_response (id) ON DELETE CASCADE
) WITHOUT ROWID;
CREATE INDEX poll_by_card ON poll (card_id);
