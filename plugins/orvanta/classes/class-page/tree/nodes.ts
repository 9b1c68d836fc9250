/*
 * Turns the school's folders, classes and groupings into the records that the class tree shows.
 * `toTopNodes` makes the upper level and `toFolderNodes` the one below a class, with the groupings
 * already placed under the roster. Types pass through `typeOf` first, so comparisons and lookups
 * here work on capitals. Cloud mode, role and permissions are read at the time of the call, so
 * nodes that exist already don't follow a later change.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { ClassFolder, ClassNode, Grouping } from '#tenant-server/contract/classes.ts'

export const NODE_TYPES = namesOf(
  'CLASS',
  'HOMEPAGE',
  'ROSTER',
  'GROUPING',
  'FEED',
  'OVERVIEW',
  'CALENDAR',
  'LESSON',
  'POLL',
  'ASSIGNMENT',
  'ASSESSMENT',
  'LEADERBOARD',
  'NOTEBOOKS',
)

export type NodeType = keyof typeof NODE_TYPES

/**
 * One shape for every level, hence the many optional fields: class nodes carry the session fields,
 * folder nodes `name` and `categoryObjectId`, and grouping nodes neither.
 */
export interface NodeRecord {
  id: string
  type: NodeType
  text: string
  spriteCssClass: string
  /** None for the fixed nodes. */
  classId?: string
  name?: string
  categoryObjectId?: string
  classCode?: string
  sessionActive?: boolean
  sessionCodes?: string[]
  isCoTeacherClass?: boolean
  hasChildren?: boolean
  /**
   * Set on folder nodes, whose `items` are complete from the start. Class nodes have `hasChildren`
   * without it.
   */
  _loaded?: boolean
}

const FIXED: readonly string[] = [NODE_TYPES.OVERVIEW, NODE_TYPES.FEED, NODE_TYPES.CALENDAR]

/**
 * A value may hold a second CSS class after a space: FEED becomes `p-icon-comment k-lesson`, with
 * the prefix on the first class only. The `Record` type demands an icon for each new node type.
 */
const ICONS: Record<NodeType, string> = {
  OVERVIEW: 'home k-lesson',
  FEED: 'comment k-lesson',
  CALENDAR: 'calendar k-lesson',
  CLASS: 'mortar-board k-lesson',
  HOMEPAGE: 'home',
  ROSTER: 'user-group',
  GROUPING: 'group',
  LESSON: 'resource-icon-lesson',
  POLL: 'poll',
  ASSIGNMENT: 'edit',
  ASSESSMENT: 'resource-icon-assessment',
  LEADERBOARD: 'trophy',
  NOTEBOOKS: 'resource-icon-notebook',
}

/**
 * The type alone would repeat from class to class. The roster of a class with the id `c1` is
 * `c1-ROSTER`.
 */
export const folderId = (classId: string, type: NodeType) => `${classId}-${type}`

/** The fixed nodes, then the classes. A local server has neither feed nor calendar. */
export function toTopNodes(folders: ClassFolder[]): NodeRecord[] {
  const isCloud = AppConfig.isCloudEnabled()
  const types = folders.map(typeOf)
  // The calendar is appended here and so comes last. Folders of the types overview, feed and class
  // give OVERVIEW, FEED, CALENDAR in the cloud, but OVERVIEW alone on a local server; the class
  // follows in both cases.
  const fixed = [...types.filter((type) => FIXED.includes(type)), NODE_TYPES.CALENDAR]
    .filter((type) => isCloud || type === NODE_TYPES.OVERVIEW)
    .map((type) => ({ id: type, type, text: labelOf(type), spriteCssClass: iconOf(type), hasChildren: false }))
  return [...fixed, ...folders.filter((folder) => !FIXED.includes(typeOf(folder))).map(toClassNode)]
}

/** A teacher's class, or a student's class home. */
export function toClassNode(folder: ClassFolder): NodeRecord {
  const { id, name, classCode, sessionActive, sessionCodes = [], coTeacherClass = false } = folder
  const session = { classCode, sessionActive, sessionCodes, isCoTeacherClass: coTeacherClass }
  // `type` follows the folder, but the icon is that of CLASS whatever the type is.
  return {
    id,
    classId: id,
    type: typeOf(folder),
    text: name,
    spriteCssClass: iconOf('CLASS'),
    hasChildren: true,
    ...session,
  }
}

export function toFolderNodes(node: ClassNode, groupings: Grouping[]): (NodeRecord & { items?: NodeRecord[] })[] {
  const isAllowed = allowedTypes(node)
  return node.folders
    .filter((folder) => isAllowed[typeOf(folder)])
    .map((folder) => {
      // The class comes from the folder's own `parentCategory`, not from `node`.
      const [type, classId] = [typeOf(folder), folder.parentCategory]
      const { name = '', categoryObjectId = '' } = folder
      // Groupings hang under the roster alone. Where `allowedTypes` drops the roster, as for
      // students, they don't appear at all.
      const items = type === NODE_TYPES.ROSTER ? groupings.map(toGroupingNode) : []
      const look = { text: labelOf(type), spriteCssClass: iconOf(type) }
      return { id: folderId(classId, type), classId, type, name, categoryObjectId, ...look, items, _loaded: true }
    })
}

export function toGroupingNode({ id, name, sectionId }: Grouping): NodeRecord {
  return { id, classId: sectionId, type: NODE_TYPES.GROUPING, text: name, spriteCssClass: iconOf('GROUPING') }
}

/**
 * `toFolderNodes` keeps a folder only if its type has a true entry here, so a type that isn't
 * listed is hidden. A new kind of folder needs a line of its own.
 */
function allowedTypes(node: ClassNode): Partial<Record<NodeType, boolean>> {
  const [isCloud, isStudent] = [AppConfig.isCloudEnabled(), UserContext.isStudent()]
  return {
    ROSTER: !isStudent,
    HOMEPAGE: !isStudent,
    ASSESSMENT: node.showAssessments,
    ASSIGNMENT: node.showAssignments && isCloud,
    NOTEBOOKS: isCloud || !isStudent,
    LESSON: node.showLessons && isCloud,
    POLL: node.showPolls,
    LEADERBOARD: isCloud && (isStudent || (node.showBadges && UserStore.hasPermission('BADGE_ACCESS'))),
  }
}

function labelOf(type: NodeType): string {
  const { tree, student } = lang.class
  if (type === NODE_TYPES.ASSIGNMENT && UserStore.hasPermission('STUDENT_ASSIGNMENT_ACCESS'))
    return student.myAssignments
  // The teacher's texts come second and win where both have the key. Keys are types in small
  // letters, as NOTEBOOKS is looked up under `notebooks`; a type with no text in either would be
  // labelled "undefined".
  const labels: Record<string, unknown> = { ...tree, ...tree.teacher }
  return String(labels[type.toLowerCase()])
}

/** The school names the same types in small letters. */
const typeOf = ({ type }: { type: string }) => type.toUpperCase() as NodeType

const iconOf = (type: NodeType) => `p-icon-${ICONS[type]}`
