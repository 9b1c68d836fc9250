import type { EntityKind } from '../entities/RESOURCE_TYPES.ts'

/** The builders of the web application that work on files. */
export const BUILDER_ROUTES = {
  LESSON_BUILDER_ROUTE: 'lesson-builder-offline',
  ASSESSMENT_BUILDER_ROUTE: 'assessment-builder-offline',
  ACTIVITY_BUILDER_ROUTE: 'edit-activity-offline',
} as const

export const BUILDER_ROUTE_OF: Record<EntityKind, string> = {
  lesson: BUILDER_ROUTES.LESSON_BUILDER_ROUTE,
  assessment: BUILDER_ROUTES.ASSESSMENT_BUILDER_ROUTE,
  activity: BUILDER_ROUTES.ACTIVITY_BUILDER_ROUTE,
}

/** Plays an assessment from a file. */
export const ASSESSMENT_PLAYER_ROUTE = 'assessment-whiteboard'

/** The plain whiteboard; followed by a container folder, that lesson in the whiteboard's window. */
export const WHITEBOARD_HASH = '#!/lesson-whiteboard'

export const whiteboardLessonHash = (containerFolder: string): string => `${WHITEBOARD_HASH}/${containerFolder}`

/** Under this name the whiteboard's page shares which of them it shows. */
export const whiteboardHashKey = 'whiteboard-hash'
/** Under this one it shares whether it shows a poll. */
export const showsPollKey = 'whiteboard-shows-poll'

export interface BuilderAddress {
  route: string
  /** The working copy's container folder. */
  entityId: string
}

/** What a page of the builder window shows, by its address; nothing on other pages. */
export function readBuilderAddress(address: string): BuilderAddress | undefined {
  const [, route = '', entityId = ''] = /#!\/([^/?#]+)\/([^/?#]+)/.exec(address) ?? []
  const isKnown = [...Object.values<string>(BUILDER_ROUTES), ASSESSMENT_PLAYER_ROUTE].includes(route)
  return isKnown ? { route, entityId: decodeURIComponent(entityId) } : undefined
}
