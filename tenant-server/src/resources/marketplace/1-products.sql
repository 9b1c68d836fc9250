CREATE TABLE product (
  id TEXT PRIMARY KEY,
  object_id TEXT NOT NULL UNIQUE,
  object_type TEXT NOT NULL,
  name TEXT NOT NULL,
  description TEXT NOT NULL,
  -- All that a search looks at, in the form that it compares.
  search_text TEXT NOT NULL,
  author_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  -- TEACHERS or PUBLISHERS
  publisher_type TEXT NOT NULL,
  -- FREE, PAID or SUBSCRIPTION
  price_type TEXT NOT NULL,
  amount REAL NOT NULL,
  currency TEXT NOT NULL,
  featured INTEGER NOT NULL,
  -- The learning pack that it belongs to; such a product isn't listed by itself.
  pack_id TEXT REFERENCES product (id) ON DELETE CASCADE,
  cover_card TEXT,
  thumbnail_id TEXT REFERENCES resource_file (id),
  published_at INTEGER NOT NULL
);

-- Subjects, grade levels, languages and standards by their ids.
CREATE TABLE product_tag (
  product_id TEXT NOT NULL REFERENCES product (id) ON DELETE CASCADE,
  tag_id TEXT NOT NULL,
  PRIMARY KEY (product_id, tag_id)
) WITHOUT ROWID;

CREATE TABLE product_review (
  product_id TEXT NOT NULL REFERENCES product (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  rating REAL,
  review TEXT,
  written_at INTEGER NOT NULL,
  PRIMARY KEY (product_id, account_id)
) WITHOUT ROWID;
