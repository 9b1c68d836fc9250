/*
 * Names the folders and files of lessons, activities and assessments on disk, and gathers what the
 * three have in common in one table by kind. Code that handles any kind can look its places up
 * there instead of branching. The names are single path segments, to be joined by whoever uses
 * them. A new EntityKind doesn't compile until the table has an entry for it.
 */
import type { EntityKind } from './RESOURCE_TYPES.ts'

/** Where lessons lie in the user's data, and how the parts of an unpacked lesson are called. */
export const LESSON = {
  LESSON_DATA_ROOT_FOLDER: 'lessons',
  EXTRACTED_LESSONS_FOLDER: 'extracted',
  LESSON_JSON_FOLDER: 'json',
  LESSON_RESOURCES_FOLDER: 'resource',
  LESSON_JSON_FILE: 'lesson.json',
  RESOURCES_JSON_FILE: 'resources.json',
  LESSON_METADATA_JSON_FILE: 'metadata.json',
} as const

/**
 * Unlike the other two, it names no separate folder for JSON.
 */
export const ACTIVITY = {
  ACTIVITY_DATA_ROOT_FOLDER: 'activities',
  EXTRACTED_ACTIVITIES_FOLDER: 'extracted',
  ACTIVITY_JSON_FILE: 'learningactivity.json',
  ACTIVITY_METADATA_JSON_FILE: 'metadata.json',
} as const

export const ASSESSMENT = {
  ASSESSMENT_DATA_ROOT_FOLDER: 'assessments',
  EXTRACTED_ASSESSMENTS_FOLDER: 'extracted',
  ASSESSMENT_JSON_FOLDER: 'json',
  ASSESSMENT_JSON_FILE: 'assessment.json',
  RESOURCES_JSON_FILE: 'resources.json',
} as const

/** The same places for each kind. */
export const ENTITY_FOLDERS: Record<EntityKind, { root: string; extracted: string; document: string }> = {
  lesson: {
    root: LESSON.LESSON_DATA_ROOT_FOLDER,
    extracted: LESSON.EXTRACTED_LESSONS_FOLDER,
    document: LESSON.LESSON_JSON_FILE,
  },
  activity: {
    root: ACTIVITY.ACTIVITY_DATA_ROOT_FOLDER,
    extracted: ACTIVITY.EXTRACTED_ACTIVITIES_FOLDER,
    document: ACTIVITY.ACTIVITY_JSON_FILE,
  },
  assessment: {
    root: ASSESSMENT.ASSESSMENT_DATA_ROOT_FOLDER,
    extracted: ASSESSMENT.EXTRACTED_ASSESSMENTS_FOLDER,
    document: ASSESSMENT.ASSESSMENT_JSON_FILE,
  },
}
