/** What a teacher keeps in files on this computer. */
export const RESOURCE_TYPES = { LESSON: 'lesson', ACTIVITY: 'activity', ASSESSMENT: 'assessment' } as const

export type EntityKind = (typeof RESOURCE_TYPES)[keyof typeof RESOURCE_TYPES]

/** The endings of the files, without the dot. */
export const ENTITY_EXTENSIONS: Record<EntityKind, string> = { lesson: 'ovl', activity: 'ova', assessment: 'ove' }

/** Any other file is taken for a lesson. */
export function entityKindOf(filePath: string): EntityKind {
  const name = filePath.toLowerCase()
  return (
    Object.values(RESOURCE_TYPES).find((kind) => name.endsWith(`.${ENTITY_EXTENSIONS[kind]}`)) ?? RESOURCE_TYPES.LESSON
  )
}
