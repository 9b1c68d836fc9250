-- A card that came packed goes to late joiners as it came.
ALTER TABLE class_session_card ADD COLUMN pieces TEXT;
