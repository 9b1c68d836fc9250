-- A session that goes on over this update comes back to the copy on its board, too.
UPDATE delivered_lesson SET copy_id = temp_lesson_id FROM class_session AS session
WHERE session.tracker_id = delivered_lesson.tracker_id AND session.lesson_id = delivered_lesson.lesson_id;
