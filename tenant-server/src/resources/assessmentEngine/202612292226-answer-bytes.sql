-- Of all the student's answers, so that nobody has to read them to know whether there is room for more.
ALTER TABLE student_delivery ADD COLUMN bytes INTEGER NOT NULL DEFAULT 0;
