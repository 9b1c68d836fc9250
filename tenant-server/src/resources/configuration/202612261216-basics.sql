-- The basics that this school has been given. What it deletes of them doesn't come back.
CREATE TABLE given_basic (name TEXT PRIMARY KEY) WITHOUT ROWID;
