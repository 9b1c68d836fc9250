-- Several accounts may share an address, as those of a family do.
ALTER TABLE account ADD COLUMN email TEXT COLLATE NOCASE;
CREATE INDEX account_by_email ON account (email);
