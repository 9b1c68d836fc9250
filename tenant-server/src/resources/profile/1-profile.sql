-- The picture itself as a data address, and whether the user wants mails with tips.
ALTER TABLE account ADD COLUMN avatar TEXT;
ALTER TABLE account ADD COLUMN email_opt_in INTEGER NOT NULL DEFAULT 0;
