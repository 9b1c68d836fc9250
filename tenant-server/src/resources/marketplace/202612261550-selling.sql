-- A product's id is a text, and a column of numbers would turn one that looks like a number into it.
ALTER TABLE drive_entry DROP COLUMN from_product;
ALTER TABLE drive_entry DROP COLUMN product_id;
ALTER TABLE drive_entry ADD COLUMN from_product TEXT;
ALTER TABLE drive_entry ADD COLUMN product_id TEXT;
CREATE INDEX drive_entry_featured ON drive_entry (id) WHERE featured = 1;

CREATE TABLE new_product (
  -- Searches go by this small key.
  seq INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  -- The frozen copy that is offered, and the author's own entry that it was made from.
  entry_id TEXT NOT NULL UNIQUE REFERENCES drive_entry (id),
  source_id TEXT UNIQUE REFERENCES drive_entry (id) ON DELETE SET NULL,
  author_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  status TEXT NOT NULL CHECK (status IN ('LISTED', 'UNPUBLISHED', 'REVOKED')),
  object_type TEXT NOT NULL,
  name TEXT NOT NULL,
  -- All that a search looks at, in the form that it compares.
  search_text TEXT NOT NULL,
  publisher_type TEXT NOT NULL CHECK (publisher_type IN ('TEACHERS', 'PUBLISHERS')),
  price_type TEXT NOT NULL CHECK (price_type IN ('FREE', 'PAID', 'SUBSCRIPTION')),
  cents INTEGER NOT NULL,
  -- Why it was last published anew.
  comment TEXT NOT NULL DEFAULT '',
  published_at INTEGER NOT NULL,
  views INTEGER NOT NULL DEFAULT 0,
  downloads INTEGER NOT NULL DEFAULT 0,
  -- Kept by the triggers below, so that no search has to read the reviews.
  reviews INTEGER NOT NULL DEFAULT 0,
  average REAL NOT NULL DEFAULT 0
);

-- The products so far had a cover and nothing else.
INSERT INTO drive_entry (id, root_id, object_type, object_id, author_id, name, properties, from_product, created_at, updated_at)
SELECT id, id, object_type, object_id, author_id, name,
  json_patch('{}', json_object('description', description, 'thumbnailResource', thumbnail_id)), id, published_at, published_at
FROM product;
INSERT INTO drive_file (entry_id, file_id, is_cover) SELECT id, thumbnail_id, 1 FROM product WHERE thumbnail_id IS NOT NULL;
INSERT INTO lesson (id, content) SELECT object_id, '{}' FROM product WHERE object_type = 'LESSON';
INSERT INTO card (id, lesson_id, ordinal, content)
SELECT id, object_id, 0, json_remove(cover_card, '$.id', '$.components') FROM product
WHERE object_type = 'LESSON' AND cover_card IS NOT NULL;
INSERT INTO new_product (id, entry_id, author_id, status, object_type, name, search_text, publisher_type, price_type, cents,
  published_at, reviews, average)
SELECT id, id, author_id, 'LISTED', object_type, name, search_text, publisher_type, price_type, round(amount * 100),
  published_at, (SELECT count(*) FROM product_review WHERE product_id = product.id),
  (SELECT coalesce(avg(rating), 0) FROM product_review WHERE product_id = product.id)
FROM product;

-- Subjects, grade levels, languages and standards by their ids.
CREATE TABLE new_product_tag (
  tag_id TEXT NOT NULL,
  product_seq INTEGER NOT NULL REFERENCES product (seq) ON DELETE CASCADE,
  PRIMARY KEY (tag_id, product_seq)
) WITHOUT ROWID;
INSERT INTO new_product_tag SELECT tag_id, seq FROM product_tag JOIN new_product ON id = product_id;

-- The files that show to somebody who hasn't bought a product: its covers, and those of its first cards or questions.
CREATE TABLE product_preview_file (
  file_id TEXT NOT NULL REFERENCES resource_file (id),
  product_id TEXT NOT NULL REFERENCES product (id) ON DELETE CASCADE,
  PRIMARY KEY (file_id, product_id)
) WITHOUT ROWID;
INSERT INTO product_preview_file SELECT thumbnail_id, id FROM product WHERE thumbnail_id IS NOT NULL;

DROP TABLE product_tag;
DROP TABLE product;
ALTER TABLE new_product RENAME TO product;
ALTER TABLE new_product_tag RENAME TO product_tag;
CREATE INDEX product_tag_by_product ON product_tag (product_seq);
CREATE INDEX product_preview_file_by_product ON product_preview_file (product_id);
CREATE INDEX product_by_author ON product (author_id);
CREATE INDEX product_by_date ON product (status, published_at, average, object_type, price_type, publisher_type, search_text);

CREATE TRIGGER product_review_added AFTER INSERT ON product_review BEGIN
  UPDATE product SET (reviews, average) =
    (SELECT count(*), coalesce(avg(rating), 0) FROM product_review WHERE product_id = NEW.product_id)
  WHERE id = NEW.product_id;
END;
CREATE TRIGGER product_review_removed AFTER DELETE ON product_review BEGIN
  UPDATE product SET (reviews, average) =
    (SELECT count(*), coalesce(avg(rating), 0) FROM product_review WHERE product_id = OLD.product_id)
  WHERE id = OLD.product_id;
END;
-- Nobody could be paid for it any more, or take it back.
CREATE TRIGGER product_without_author AFTER UPDATE OF author_id ON product
WHEN NEW.author_id IS NULL AND NEW.status = 'LISTED' BEGIN
  UPDATE product SET status = 'UNPUBLISHED' WHERE id = NEW.id;
END;

CREATE TABLE vendor (
  account_id TEXT PRIMARY KEY REFERENCES account (id) ON DELETE CASCADE,
  payout_address TEXT NOT NULL
) WITHOUT ROWID;

-- It keeps what was sold, to whom the money went and how much, whatever becomes of the product and the accounts.
CREATE TABLE product_order (
  id TEXT PRIMARY KEY,
  code TEXT NOT NULL UNIQUE,
  product_id TEXT NOT NULL,
  buyer_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  vendor_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  title TEXT NOT NULL,
  object_type TEXT NOT NULL,
  cents INTEGER NOT NULL,
  fee_cents INTEGER NOT NULL DEFAULT 0,
  payee TEXT NOT NULL,
  status TEXT NOT NULL CHECK (status IN ('PENDING', 'PAID', 'REFUNDED', 'FAILED')),
  -- The payment service's names for the order and for the money's transfer.
  checkout_id TEXT NOT NULL,
  transaction_id TEXT,
  -- The service has been asked to take the money and hasn't said no.
  is_charging INTEGER NOT NULL DEFAULT 0,
  job_id TEXT,
  ordered_at INTEGER NOT NULL,
  purchased_at INTEGER
);
CREATE INDEX product_order_by_buyer ON product_order (buyer_id, product_id);
CREATE INDEX product_order_by_vendor ON product_order (vendor_id, purchased_at);

CREATE TABLE product_subscription (
  product_id TEXT NOT NULL REFERENCES product (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  expires_at INTEGER NOT NULL,
  PRIMARY KEY (product_id, account_id)
) WITHOUT ROWID;

-- The one key that signs the tokens of subscriptions, sealed.
CREATE TABLE subscription_key (
  id INTEGER PRIMARY KEY CHECK (id = 1),
  sealed TEXT NOT NULL
);

CREATE TABLE product_flag (
  product_id TEXT NOT NULL REFERENCES product (id) ON DELETE CASCADE,
  account_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  reason TEXT NOT NULL,
  flagged_at INTEGER NOT NULL,
  outcome TEXT CHECK (outcome IN ('DISMISSED', 'REVOKED')),
  reviewer_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  reviewed_at INTEGER,
  UNIQUE (product_id, account_id)
);
