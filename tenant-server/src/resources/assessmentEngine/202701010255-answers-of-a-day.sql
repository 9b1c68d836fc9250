-- What a student stores is bounded by the day, whichever assessment it is for.
ALTER TABLE student_delivery DROP COLUMN bytes;
