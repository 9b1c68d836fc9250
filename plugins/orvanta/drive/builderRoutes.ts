import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { BUILDER_PERMISSIONS } from './services/builderPermissions.ts'

/** Where each of our own kinds is edited; the object's id follows, or "directory/" and a folder for a new one. */
export const BUILDER_ROUTES: Readonly<Record<string, string>> = {
  LESSON: '/planner/',
  ASSIGNMENT: '/edit-assignment/',
  LEARNING_PACK: '/edit-pack/',
  LEARNINGPACK: '/edit-pack/',
  COURSE: '/edit-course/',
  ASSESSMENT: '/assessment-builder/',
  ACTIVITYBANK: '/edit-bank/',
  RUBRIC: '/edit-rubric/',
  NOTEBOOK: '/edit-notebook/',
  BEHAVIORAL_BADGE: '/edit-badge/',
  LEARNINGACTIVITY: '/edit-activity/',
  LEARNING_ACTIVITY: '/edit-activity/',
}

const PRESENTED = ['LESSON', 'LEARNINGACTIVITY', 'ASSESSMENT']

/** Whether this user makes and changes things of that kind at all. */
export function mayBuild(objectType: string): boolean {
  const permission = BUILDER_PERMISSIONS[objectType]
  return !permission || UserStore.hasPermission(permission)
}

/** Whether this user shows things of that kind to a class. An activity stands on a card of a lesson then. */
export function mayPresent(objectType: string): boolean {
  return (
    PRESENTED.includes(objectType) &&
    !UserContext.isStudent() &&
    mayBuild(objectType === 'ASSESSMENT' ? objectType : 'LESSON')
  )
}

const OPENED_BY_ENTRY = ['LEARNING_PACK', 'LEARNINGPACK', 'COURSE']

export function builderRouteOf({ id, objectId, objectType }: { id: string; objectId?: string; objectType: string }) {
  const route = BUILDER_ROUTES[objectType]
  return route && route + (OPENED_BY_ENTRY.includes(objectType) ? id : objectId)
}
