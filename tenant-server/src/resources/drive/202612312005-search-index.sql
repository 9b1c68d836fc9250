-- All that a search of a drive asks: the whole entries take long to read.
DROP INDEX drive_entry_by_words;
CREATE INDEX drive_entry_by_words
  ON drive_entry (root_id, deleted, link_to, updated_at, object_type, sort_name, search_text, id);
