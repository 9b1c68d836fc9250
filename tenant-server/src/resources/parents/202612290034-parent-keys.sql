-- The hashed key of the invitation that was confirmed: its link goes on telling that.
ALTER TABLE parent ADD COLUMN invitation_key TEXT;
CREATE INDEX parent_by_key ON parent (invitation_key);
