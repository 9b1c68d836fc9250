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

/** Where lessons, activities and assessments are shown to a class. */
export const PRESENTER_ROUTES: Readonly<Record<string, string>> = {
  LESSON: '/presenter/',
  LEARNINGACTIVITY: '/presenter/',
  ASSESSMENT: '/assessment-presenter/',
}

const OPENED_BY_ENTRY = ['LEARNING_PACK', 'LEARNINGPACK', 'COURSE']

export function builderRouteOf({ id, objectId, objectType }: { id: string; objectId?: string; objectType: string }) {
  const route = BUILDER_ROUTES[objectType]
  return route && route + (OPENED_BY_ENTRY.includes(objectType) ? id : objectId)
}
