/*
 * Turns the shared subject constants into a list of ids and readable titles, sorted once at load.
 * TITLES must stand above SUBJECT_LIST, which already reads it through toSubject while loading.
 */
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'

const TITLES: Record<string, string> = {
  ART_DESIGN: 'Art & Design',
  DESIGN_TECHNOLOGY: 'Design & Technology',
  HOUSEKEEPING_TECHNOLOGY: 'Housekeeping & Technology',
  POLITICS_LAW: 'Politics & Law',
  SWEDISH_SECOND_LANG: 'Swedish as a Second Language',
}

const { GOOGLE: _, OTHER, ...taught } = SUBJECTS

/** The subjects that a class or a lesson can have, by title; "Other" comes last. */
export const SUBJECT_LIST = [
  ...Object.values(taught)
    .map(toSubject)
    .sort((a, b) => a.title.localeCompare(b.title, 'en')),
  toSubject(OTHER),
]

function toSubject({ ID, NAME }: { ID: string; NAME: string }) {
  return { id: ID, title: TITLES[NAME] ?? capitalised(NAME) }
}

/**
 * Splits at underscores: "SOCIAL_STUDIES" would become "Social Studies".
 */
function capitalised(name: string): string {
  return name
    .toLowerCase()
    .split('_')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
}
