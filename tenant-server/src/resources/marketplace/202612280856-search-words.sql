-- As the drive finds them. Earlier words lack the vowels of Thai.
UPDATE product SET search_text = fold(search_text || ' ' || coalesce(
  (SELECT without_tags(name || ' ' || coalesce(properties ->> '$.description', '') || ' ' || coalesce(properties ->> '$.tags', ''))
   FROM drive_entry WHERE drive_entry.id = product.entry_id), ''));
