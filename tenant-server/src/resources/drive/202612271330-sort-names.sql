-- The drive sorts names by the rule of all lists.
UPDATE drive_entry SET sort_name = name_key(name);
