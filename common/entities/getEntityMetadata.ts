import type { EntityKind } from './RESOURCE_TYPES.ts'

/** One record of `metadata.json`, which lists what a file holds. Other members are the kind's own. */
export interface EntityMetadata {
  version: number | string
  id: string
  type: string
  isParent: boolean
  [member: string]: unknown
}

export const METADATA_TYPES: Record<EntityKind, string> = {
  lesson: 'LESSON',
  activity: 'LEARNINGACTIVITY',
  assessment: 'ASSESSMENT',
}

/** The list of a new entity. An activity counts as one of its own from its first save on. */
export function getEntityMetadata(kind: EntityKind, id: string): [EntityMetadata] {
  const record = { version: 3, id, type: METADATA_TYPES[kind], isParent: kind !== 'activity' }
  return [kind === 'lesson' ? { ...record, children: [] } : { ...record, parentId: null, isCopyByReference: false }]
}
