/*
 * Builds the menu of a class and carries out several of its entries through the class and grouping
 * services. The menu only gives event names; copying, deleting, syncing and adding a grouping are
 * separate functions that take the section or its id. Their failures end in `showRefusal`, so a
 * caller has just the result to look at. Deleting can come round to itself: a refusal because of
 * other teachers fetches the class again and puts a new question.
 */
import { confirm } from '#drive/details/questions.tsx'
import { inBold, showSuccess } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { describeStake, findStake } from '#presenter/session/store/atStake.ts'
import { CLASS_REFUSALS, GOOGLE_REFUSALS, LONGEST_TITLE, type SectionRecord } from '#tenant-server/contract/classes.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { MenuItemFilter, SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { ClassService } from '../services/ClassService.ts'
import { StudentGroupingService } from '../services/StudentGroupingService.ts'
import { whenJobComplete } from '../services/whenJobComplete.ts'
import { countStudents, isGoogleClass, isHandKept, mayAddStudents, mayManageClasses } from '../shell/classRules.ts'

/** What the user can do with a class, as the entries of its menu. */
export function listClassActions(section: SectionRecord) {
  const texts = lang.class.tree.teacher.actions
  // Delivering depends on the cloud and the user's permissions, not on the section and not on
  // `mayManageClasses()`.
  const mayDeliver =
    AppConfig.isCloudEnabled() &&
    UserStore.hasPermission('TEACHER_ASSIGNMENT_ACCESS', 'ASSESSMENT_ACCESS', 'LESSON_ACCESS')
  // Both must hold: the user's right to manage classes, and what this section allows. `isCapable`
  // is left out where the section makes no difference, as for CLASS_EDIT.
  const managed = (event: string, text: string, icon: string, isCapable = true) => ({
    event,
    text,
    icon: `p-icon-${icon}`,
    permission: mayManageClasses() && isCapable,
  })
  return MenuItemFilter.filter([
    { event: 'DELIVER', text: texts.deliver, icon: 'p-icon-send-to-device', permission: mayDeliver },
    managed('STUDENT_ADD', texts.addStudent, 'person', mayAddStudents(section)),
    managed('GROUPING_ADD', texts.addGrouping, 'group', countStudents(section) > 0),
    { event: '', text: SEPARATOR },
    managed('CLASS_EDIT', texts.editClass, 'pencil'),
    managed('CLASS_DUPLICATE', texts.copyClass, 'duplicate', isHandKept(section)),
    managed('CLASS_SYNC', texts.syncClass, 'refresh', isGoogleClass(section)),
    managed('CLASS_DELETE', texts.deleteClass, 'trash-o', section.editable),
  ])
}

// Each of these tells the user when it fails, and then answers nothing.

export async function copyClass({ id, title }: SectionRecord, isTaken: (name: string) => boolean) {
  const { titleSuffix, error } = lang.class.teacher.crud.duplicateClass
  let name = title
  // The body runs before `isTaken` is asked, so the copy gets a new name even if nothing else has
  // the title. Each round goes on from the last attempt: when the first name is taken, the second
  // is made from that name and not from the title.
  do name = TextUtils.getIncrementCopy(name, titleSuffix, LONGEST_TITLE)
  while (isTaken(name))
  return ClassService.duplicateClass(id, name).then(
    ({ data }) => data,
    (failure) => showRefusal(failure, error),
  )
}

/**
 * Answers `true` once the class is deleted, left or found to be gone, and `false` when the user
 * declines or a refusal was shown. For a co-teacher the same call means leaving, so the wording
 * changes with `coTeacherClass`, which the service is given too.
 */
export async function deleteClass({ id, title, coTeacherClass }: SectionRecord): Promise<boolean> {
  const texts = lang.class.teacher.crud.deleteClass
  const [header, msg, yesText] = coTeacherClass
    ? [texts.leaveHeader, texts.leaveMsg, texts.leaveActionTxt]
    : [texts.header, texts.warningMsg, texts.primaryActionTxt]
  const noText = texts.secondaryActionTxt
  try {
    // What is at stake only adds to the question. If it can't be found out, the question is asked
    // without it.
    const stake = await findStake().catch(() => undefined)
    // The stake may belong to another class, which this deletion doesn't touch.
    const lost = stake?.classId === id ? describeStake(stake) : []
    // The message is HTML because of the line breaks, so the sentences in `lost` are escaped
    // before they are joined to it.
    const sentences = [stringFormat(msg, inBold(title)), ...lost.map(escapeHtml)].join('<br><br>')
    const question = { title: header, msg: sentences, yesText, noText, isFinal: true }
    if (!(await confirm(question))) return false
    await ClassService.deleteClass(id, coTeacherClass)
    return true
  } catch (failure) {
    if (errorKeysOf(failure).includes(CLASS_REFUSALS.otherTeachers)) return askAnew(id)
    // Access denied alone doesn't prove that the class is gone, so it is read once more. Only if
    // reading is denied as well does the deletion count as done; if reading works or fails in
    // another way, the first failure is shown.
    if (isDenied(failure) && (await isGone(id))) return true
    showRefusal(failure, texts.error)
    return false
  }
}

const isDenied = (failure: unknown) => hasError(failure, MESSAGE_KEYS.accessDenied)

/** Another window or a colleague may have deleted it while the question was open. */
const isGone = (classId: string): Promise<boolean> => ClassService.getClassDetails(classId).then(() => false, isDenied)

/** A colleague has come or left while the question was open, so that "yes" would mean something else. */
async function askAnew(classId: string): Promise<boolean> {
  try {
    // The fresh record matters: its `coTeacherClass` may differ from the old one and then turns
    // "delete" into "leave" or the reverse. The `catch` is there for the fetch, as `deleteClass`
    // reports its own refusals.
    return await deleteClass((await ClassService.getClassDetails(classId)).data)
  } catch (failure) {
    showRefusal(failure, lang.class.teacher.crud.deleteClass.error)
    return false
  }
}

export async function syncClass(classId: string): Promise<boolean> {
  const texts = lang.class.teacher.importGoogleClassroom.import
  try {
    // Two waits: the inner one for the request, the outer one for the job that it started. Success
    // is announced only after the second.
    await whenJobComplete(await ClassService.importGoogleClassrooms([classId]))
    showSuccess(texts.syncSuccessMsg)
    return true
  } catch (failure) {
    // The two Google refusals have texts of their own beside the general `syncErrorMsg`.
    showRefusal(failure, texts.syncErrorMsg, {
      [GOOGLE_REFUSALS.notImported]: texts.importIDErrorMsg,
      [GOOGLE_REFUSALS.notActive]: texts.importDeletedErrorMsg,
    })
    return false
  }
}

export function createGrouping(sectionId: string) {
  // One localized text serves as both the name and the description of the new grouping.
  const { newGrouping, errors } = lang.class.grouping
  return StudentGroupingService.saveGrouping({ name: newGrouping, description: newGrouping, sectionId }).catch(
    (failure) => showRefusal(failure, errors.create),
  )
}
