-- Names and words are found without the strokes, dots and accents of any language.
UPDATE drive_entry SET
  sort_name = plain_name(name),
  search_text = fold(
    name || char(10) || without_tags(coalesce(properties ->> '$.description', '')) || char(10) || (
      SELECT group_concat(char(31) || trim(value) || char(31), char(10))
      FROM json_each('[' || replace(json_quote(coalesce(properties ->> '$.tags', '')), ',', '","') || ']')));
