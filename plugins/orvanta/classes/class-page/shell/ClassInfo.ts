import type { SectionRecord } from '#tenant-server/contract/classes.ts'

/** The selected node of the class tree, as every view of a class gets it. */
export interface ClassInfo {
  id: string
  classId: string
  type: string
  text: string
  name?: string
  categoryObjectId?: string
  classCode?: string
  sessionActive?: boolean
  sessionCodes?: string[]
  /** A grouping that has just been made. */
  isNew?: boolean
  isCoTeacherClass?: boolean
  /** A student's has only `classCode` and `sessionActive`. */
  classDetail: Partial<SectionRecord> & { sessionActive?: boolean }
  /** From the top of the tree down to the node. */
  path: { id: string; text: string }[]
  title?: string
}
