/** Who owns a lesson, where it is and who may do what is the drive's to say; the others have messages of their own. */
const NO_PROPERTIES: ReadonlySet<string> = new Set([
  ...[
    'id',
    'lessonId',
    'objectId',
    'categoryObjectId',
    'objectType',
    'revision',
    'temporary',
    'deleted',
    'type',
    'cardNumber',
  ],
  ...['createdBy', 'createdOn', 'lastUpdatedBy', 'lastUpdatedOn', 'authorId', 'userFullName', 'sharedOn'],
  ...['authorAndOwner', 'editAccess', 'collaborationAccess', 'openCollaboration', 'protectedObject'],
  ...['driveEntry', 'driveDirectory', 'drivePath', 'serverDomain', 'cards', 'coverCard', 'theme', 'styles'],
  ...['__proto__', 'constructor', 'prototype'],
])

/** Whether a field of a lesson is one that an editor may simply set: its name, its subject and the like. */
export function isLessonProperty(field: string): boolean {
  return !NO_PROPERTIES.has(field)
}
