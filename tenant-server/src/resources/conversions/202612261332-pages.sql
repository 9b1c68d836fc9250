-- How many pages some bytes have when they are read in a format, and how large the first is. None: they can't be read.
CREATE TABLE document_pages (
  hash TEXT NOT NULL,
  format TEXT NOT NULL,
  count INTEGER NOT NULL,
  width REAL NOT NULL,
  height REAL NOT NULL,
  PRIMARY KEY (hash, format)
) WITHOUT ROWID;
