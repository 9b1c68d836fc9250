-- Texts in other letters than UTF-8 and tables with semicolons were shown wrongly. They are drawn anew when they are opened.
DELETE FROM file_variant
WHERE kind IN ('CONVERTED', 'THUMBNAIL') AND source_hash IN (SELECT hash FROM document_pages WHERE format IN ('txt', 'csv'));
DELETE FROM document_pages WHERE format IN ('txt', 'csv');
