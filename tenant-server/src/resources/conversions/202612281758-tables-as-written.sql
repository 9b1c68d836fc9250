-- Tables were shown with English dates and numbers, and CSV files without the zeros that their fields begin with.
DELETE FROM file_variant
WHERE kind IN ('CONVERTED', 'THUMBNAIL')
  AND source_hash IN (SELECT hash FROM document_pages WHERE format IN ('txt', 'csv', 'xls', 'xlsx'));
DELETE FROM document_pages WHERE format IN ('txt', 'csv', 'xls', 'xlsx');
