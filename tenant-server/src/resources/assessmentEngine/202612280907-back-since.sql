-- Since when the school's server has run without a break.
ALTER TABLE school_pulse ADD COLUMN back_at INTEGER NOT NULL DEFAULT 0;
