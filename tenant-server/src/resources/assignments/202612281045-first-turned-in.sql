-- Of work that was given back since. Whether it was late goes by this.
ALTER TABLE assignment_response ADD COLUMN first_submitted_at INTEGER;
