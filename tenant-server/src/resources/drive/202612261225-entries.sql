-- Everything that lies in a drive, a shared folder or the community, and what lies outside every tree.
CREATE TABLE drive_entry (
  id TEXT NOT NULL UNIQUE,
  parent_id TEXT REFERENCES drive_entry (id),
  -- The topmost entry above it, and what kind of tree that begins; no place: outside every tree.
  root_id TEXT NOT NULL,
  place TEXT CHECK (place IN ('user_drive', 'shared_category', 'user_community')),
  object_type TEXT NOT NULL,
  object_id TEXT NOT NULL,
  owner_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  author_id TEXT REFERENCES account (id) ON DELETE SET NULL,
  name TEXT NOT NULL,
  properties TEXT NOT NULL DEFAULT '{}',
  -- The name, and name, description and tags, without case and accents.
  sort_name TEXT NOT NULL DEFAULT '',
  search_text TEXT NOT NULL DEFAULT '',
  is_folder INTEGER NOT NULL GENERATED ALWAYS AS (object_type IN ('CATEGORY', 'MICRO_COMMUNITY')) STORED,
  has_assessment INTEGER NOT NULL DEFAULT 0,
  sharing TEXT NOT NULL DEFAULT 'PRIVATE' CHECK (sharing IN ('PRIVATE', 'EVERYONE')),
  -- The folder of the community that lists it while it is shared with everyone.
  shelf_id TEXT,
  open_collaboration INTEGER NOT NULL DEFAULT 0,
  protected INTEGER NOT NULL DEFAULT 0,
  featured INTEGER NOT NULL DEFAULT 0,
  from_product INTEGER,
  product_id INTEGER,
  price REAL,
  revoked INTEGER NOT NULL DEFAULT 0,
  sort_seq INTEGER NOT NULL DEFAULT 0,
  link_to TEXT REFERENCES drive_entry (id),
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  deleted INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX drive_entry_by_date ON drive_entry (parent_id, deleted, is_folder, updated_at);
CREATE INDEX drive_entry_by_name ON drive_entry (parent_id, deleted, is_folder, sort_name);
CREATE INDEX drive_entry_by_words ON drive_entry (root_id, deleted, is_folder, updated_at, search_text, link_to);
CREATE INDEX drive_entry_by_object ON drive_entry (object_id);
CREATE INDEX drive_entry_by_shelf ON drive_entry (shelf_id) WHERE shelf_id IS NOT NULL;
CREATE INDEX drive_entry_by_target ON drive_entry (link_to) WHERE link_to IS NOT NULL;

-- The staff of a shared folder, its maker included.
CREATE TABLE drive_member (
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  account_id TEXT NOT NULL REFERENCES account (id) ON DELETE CASCADE,
  PRIMARY KEY (entry_id, account_id)
) WITHOUT ROWID;
CREATE INDEX drive_member_by_account ON drive_member (account_id);

-- The files that an entry uses: whoever reads the entry reads them.
CREATE TABLE drive_file (
  entry_id TEXT NOT NULL REFERENCES drive_entry (id) ON DELETE CASCADE,
  file_id TEXT NOT NULL REFERENCES resource_file (id),
  is_cover INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (entry_id, is_cover, file_id)
) WITHOUT ROWID;
CREATE INDEX drive_file_by_file ON drive_file (file_id);

INSERT INTO drive_entry (id, root_id, place, object_type, object_id, owner_id, author_id, name, created_at, updated_at)
SELECT root_id, root_id, 'user_drive', 'CATEGORY', root_id, account_id, account_id,
  'drive.tree.nodeNames.orVantaDrive', 0, 0
FROM drive;

INSERT INTO drive_entry (id, root_id, place, object_type, object_id, name, sharing, created_at, updated_at)
VALUES ('c0aa4f1e6b7d4c0e9a55d1c3b8e2f701', 'c0aa4f1e6b7d4c0e9a55d1c3b8e2f701', 'user_community', 'CATEGORY',
  'c0aa4f1e6b7d4c0e9a55d1c3b8e2f701', 'drive.tree.nodeNames.community', 'EVERYONE', 0, 0);
