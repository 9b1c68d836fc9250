-- When the clock was last set going again. No pause reaches back beyond that.
ALTER TABLE delivery ADD COLUMN resumed_at INTEGER NOT NULL DEFAULT 0;
