-- An interrupted conversion used to leave a sound file without pages for good.
DELETE FROM document_pages WHERE count = 0 AND format <> 'pdf';
