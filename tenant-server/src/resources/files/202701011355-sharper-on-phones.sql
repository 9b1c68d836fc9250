-- Phones got long pictures with hardly any pixels left. They are made anew.
DELETE FROM file_variant WHERE kind = 'PHONE';
