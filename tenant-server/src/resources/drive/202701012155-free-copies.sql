-- What was taken for free belongs to whoever has taken it. In a shared folder nobody knows who that was: there it is the maker's.
UPDATE drive_entry SET author_id = owner_id
WHERE owner_id IS NOT NULL AND NOT protected AND from_product IN (SELECT id FROM product WHERE price_type = 'FREE');
