import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { Member } from '../packRecords.ts'
import type { AddEntry } from './BuilderSetup.ts'

type MenuTexts = Pick<typeof lang.pack.builder.menu, 'emptyLesson' | 'emptyAssignment' | 'emptyAssessment'>

/** The entries that add a member which is yet to be made. */
export function emptyMemberEntries({ emptyLesson, emptyAssignment, emptyAssessment }: MenuTexts): AddEntry[] {
  const kinds = [
    ['LESSON', emptyLesson, 'LESSON_ACCESS'],
    ['ASSIGNMENT', emptyAssignment, 'TEACHER_ASSIGNMENT_ACCESS'],
    ['ASSESSMENT', emptyAssessment, 'ASSESSMENT_ACCESS'],
  ] as const
  return kinds.map(([objectType, name, permission]) => ({
    text: name,
    permission: UserStore.hasPermission(permission),
    run: ({ leftPanel: tree }, node) => tree.addMember(tree.containerAt(node), { objectType, name }),
  }))
}

/** Members come from where the pack or course lies: the user's drive, or that one shared folder. */
export function sourceOf({ drivePath: [root] = [], sharedCategoryId }: Member) {
  const { USER_DRIVE, MICRO_COMMUNITY } = SOURCE_TYPES
  if (!root || root.objectType === 'CATEGORY') return { providerFilters: [USER_DRIVE] }
  if (root.objectType !== 'MICRO_COMMUNITY') return {}
  return {
    providerFilters: [MICRO_COMMUNITY],
    providerRootFolders: { [MICRO_COMMUNITY]: { ...root, sharedCategoryId } },
  }
}

/** Only a second link to the same item is told as one. */
export function showAttachFailure(failure: unknown, duplicateText: string): void {
  const texts = { 'error.drive.item.attach.item.exist': duplicateText }
  showError(explain(failure, lang.pack.builder.attachItem.fail, texts))
}
