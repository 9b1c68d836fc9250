-- What a lesson's students were given is one number. Who has written which part of it is no longer counted.
ALTER TABLE lesson ADD COLUMN given REAL NOT NULL DEFAULT 0;
UPDATE lesson SET given = bytes FROM lesson_writer WHERE lesson_id = lesson.id AND piece_id = lesson.id AND writer = '';
DROP TABLE lesson_writer;
