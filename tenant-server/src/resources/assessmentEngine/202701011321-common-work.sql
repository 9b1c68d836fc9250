-- The question set, or the assessment, of which the delivered one is a presenting colleague's copy.
ALTER TABLE delivery ADD COLUMN original_id TEXT;
