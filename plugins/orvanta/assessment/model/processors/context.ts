// Kept for its names: nothing in the product uses this file.

/** What the processors know of the assessment whose tree was built last. */
export const context: {
  questionCount: number
  isLessonBased: boolean
  isScoredAssessment?: boolean
  thisAssessmentId?: string
} = { questionCount: 0, isLessonBased: false }

/** The fields of the defaults, each with the record's value unless that is missing, false, zero or empty. */
export function withDefaults<Defaults extends object>(
  record: object,
  defaults: Defaults,
): Record<keyof Defaults, unknown> {
  const fields = Object.entries(defaults).map(([name, value]) => [name, Reflect.get(record, name) || value])
  return Object.fromEntries(fields)
}

/** The same default for several fields. */
export function each(value: unknown, names: string): Record<string, unknown> {
  return Object.fromEntries(names.split(' ').map((name) => [name, structuredClone(value)]))
}
