-- One row in a school that was begun under its own name: its first administrator.
CREATE TABLE founder (account_id TEXT REFERENCES account ON DELETE SET NULL);
