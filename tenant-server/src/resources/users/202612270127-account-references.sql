-- Deleting an account looks for all that refers to it. Without these that is a walk through the whole school's work.
CREATE INDEX drive_entry_by_owner ON drive_entry (owner_id);
CREATE INDEX drive_entry_by_author ON drive_entry (author_id);
CREATE INDEX drive_like_by_account ON drive_like (account_id);
CREATE INDEX resource_file_by_owner ON resource_file (owner_id);
CREATE INDEX delivery_by_owner ON delivery (owner_id);
CREATE INDEX badge_award_by_teacher ON badge_award (teacher_id);
