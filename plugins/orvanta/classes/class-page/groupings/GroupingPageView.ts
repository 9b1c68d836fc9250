/*
 * Joins a list of the students without a group and the editor of a grouping on one page. The two
 * don't know each other: the page passes the editor's filter on to the list, and the list's
 * selection and drags on to the editor. Saving, deleting and duplicating become events of the page
 * itself, the last two after it has called the service. When the class's roster changes, the
 * students are read again and handed to both.
 */
import { followNews } from '#foundation/collab/followNews.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Grouping, StudentRecord } from '#tenant-server/contract/classes.ts'
import { ClassService } from '../services/ClassService.ts'
import { StudentGroupingService } from '../services/StudentGroupingService.ts'
import { ClassPageView } from '../shell/ClassPageView.ts'
import { countStudents } from '../shell/classRules.ts'
import { deleteAfterQuestion } from '../shell/deleteAfterQuestion.ts'
import { GroupingStudentList } from './GroupingStudentList.tsx'
import { StudentGroupingEditor } from './StudentGroupingEditor.tsx'

type Students = { items?: StudentRecord[] }

export interface SavedGrouping {
  grouping: Grouping
  /** Differs from the grouping's own where that had been deleted elsewhere. */
  formerId: string
}

/** The students without a group beside a grouping's editor. */
export class GroupingPageView extends ClassPageView {
  override get EVENTS() {
    return {
      ...super.EVENTS,
      GROUPING_DELETE: 'grouping:delete',
      GROUPING_UPDATE: 'grouping:update',
      GROUPING_DUPLICATE: 'grouping:duplicate',
    }
  }

  override get elementCls(): string {
    return `${super.elementCls} ov-grouping-page`
  }

  /** Students are dragged from one column to the other, so that small pages show both. */
  override init(options: object): void {
    // `options` come last, so that a caller can still choose another layout.
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    const { id, classId, isNew, classDetail } = this.context
    const list = new GroupingStudentList({ students: classDetail.studentDTOs })
    const editor = new StudentGroupingEditor({ groupingId: id, isNew, studentsCount: countStudents(classDetail) })
    // The handlers are bound before anything is rendered, since rendering the editor starts its
    // load, which ends in a `LIST_FILTER`.
    const { LIST_FILTER, MEMBERS_SELECTED, GROUPING_DELETE, GROUPING_UPDATE, GROUPING_DUPLICATE } = editor.EVENTS
    list.bind(list.EVENTS.LIST_SELECTION_CHANGED, ({ items = [] }: Students) => editor.onSelectionChange(items))
    // At the end of a drag the event has no `items`, and the overlays go away.
    list.bind(list.EVENTS.LIST_DRAG_CHANGED, ({ items }: Students) => editor.toggleOverlays(Boolean(items), items))
    editor.bind(LIST_FILTER, ({ ids, filter }: { ids: string[]; filter: () => boolean }) =>
      list.filterList(filter, ids),
    )
    // The list answers with an empty selection, which the editor takes without dropping the
    // members just selected.
    editor.bind(MEMBERS_SELECTED, () => list.select([]))
    editor.bind(GROUPING_DELETE, () => this.deleteGrouping(editor))
    editor.bind(GROUPING_DUPLICATE, () => this.duplicateGrouping(editor.grouping!))
    editor.bind(GROUPING_UPDATE, (saved: SavedGrouping) => {
      this.header?.set('title', saved.grouping.name)
      this.trigger(this.EVENTS.GROUPING_UPDATE, saved)
    })
    const reads = new NewestRead()
    const readStudents = async () => {
      const read = await reads.run(() => ClassService.getClassDetails(classId))
      if (!read) return
      const { studentDTOs = [] } = read.answer.data
      // The list has to come first: `setStudents` fires `LIST_FILTER` at once if the grouping is
      // loaded, and `filterList` goes through `list.students`.
      list.students = studentDTOs
      editor.setStudents(studentDTOs)
    }
    const handleChange = () => readStudents().catch((error) => ErrorLog.warn('GroupingPageView -> readStudents', error))
    // News without an id counts as news of this class.
    this.untilDestroyed(followNews('roster', (changedId = classId) => changedId === classId && handleChange()))
    void this.renderCenter(list)
    void this.renderRight(editor, true)
  }

  private async deleteGrouping(editor: StudentGroupingEditor): Promise<void> {
    const texts = this.lang.class.grouping
    const question = {
      title: texts.deleteGroupingConfirm,
      msg: texts.deleteGroupingMsg,
      name: this.header?.title,
      yesText: texts.deleteGrouping,
      noText: texts.cancelBtn,
      errorText: texts.errors.delete,
    }
    if (!(await deleteAfterQuestion(question, () => StudentGroupingService.deleteGrouping(editor.groupingId)))) return
    // Otherwise the guard against leaving would ask about changes to a grouping that is gone.
    editor.dirtyGrouping = false
    this.trigger(this.EVENTS.GROUPING_DELETE, { groupingId: editor.groupingId })
  }

  private async duplicateGrouping({ id, name }: Grouping): Promise<void> {
    const { copySuffix, errors } = this.lang.class.grouping
    // With both handlers in one `then`, the refusal is shown for a failed request, not for an
    // error that a listener throws.
    await StudentGroupingService.duplicateGrouping(id, name + copySuffix).then(
      (grouping) => this.trigger(this.EVENTS.GROUPING_DUPLICATE, { grouping }),
      (failure) => showRefusal(failure, errors.duplicate),
    )
  }
}
