-- Numbers in the keys are written in the language of the teacher's page.
ALTER TABLE delivery ADD COLUMN language TEXT;
