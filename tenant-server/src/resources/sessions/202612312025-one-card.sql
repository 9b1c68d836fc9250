-- A card is kept as it came, packed or plain.
UPDATE class_session_card SET card = pieces WHERE pieces IS NOT NULL;
ALTER TABLE class_session_card DROP COLUMN pieces;
-- Rules about crowds that came late had these.
ALTER TABLE class_session_member DROP COLUMN devices_before;
ALTER TABLE class_session_member DROP COLUMN guests_before;
