-- A CSV file was headed with its name, also where another file of the same content showed its pages.
DELETE FROM file_variant
WHERE kind IN ('CONVERTED', 'THUMBNAIL')
  AND source_hash IN (SELECT hash FROM document_pages WHERE format = 'csv');
DELETE FROM document_pages WHERE format = 'csv';
