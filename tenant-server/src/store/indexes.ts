/**
 * Indexes that tables have got since they were made. They change no data and so are no steps: an older version of the program
 * still opens the school. A step that takes away one of these columns drops its index first.
 */
export const INDEXES = [
  // Whoever deletes an account, a file or a lesson has all homework, lessons and jobs looked through for it.
  'assignment_response_by_submitter ON assignment_response (submitted_by) WHERE submitted_by IS NOT NULL',
  'assignment_response_by_lesson ON assignment_response (lesson_id) WHERE lesson_id IS NOT NULL',
  'assignment_tracker_by_teacher ON assignment_tracker (teacher_id)',
  'job_by_file ON job (file_id) WHERE file_id IS NOT NULL',
  // The community's folders come to hold thousands of entries, and are listed by date or by name.
  'drive_entry_by_shelf_date ON drive_entry (shelf_id, deleted, updated_at) WHERE shelf_id IS NOT NULL',
  'drive_entry_by_shelf_name ON drive_entry (shelf_id, deleted, is_folder, sort_name) WHERE shelf_id IS NOT NULL',
]
