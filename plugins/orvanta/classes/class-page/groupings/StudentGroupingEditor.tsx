/*
 * Keeps a grouping as a draft that is replaced as a whole at each change and compared with its
 * last stored state. The comparison decides whether the draft is kept for a reload, which actions
 * are enabled and whether leaving needs a question. Changes go through `change`; those that alter
 * who is in a group also call `filterItemList`, so that the owner's list follows. Loading, saving
 * and giving up changes all end in `setGrouping`, which sets a new state to compare with. Deleting
 * and duplicating are only announced by events.
 */
import '../class-page.css'
import type { ReactNode } from 'react'
import { confirm } from '#drive/details/questions.tsx'
import { plain } from '#drive/plain.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { offerUndo } from '#foundation/notices/offerUndo.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import type { Grouping, StudentRecord } from '#tenant-server/contract/classes.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { StudentGroupingService } from '../services/StudentGroupingService.ts'
import { GroupCard } from './GroupCard.tsx'
import {
  type Draft,
  type DraftGroup,
  groupedStudents,
  toDraft,
  withGroupBack,
  withNewGroup,
  withoutLeavers,
  withStudentsMoved,
} from './groupChanges.ts'

/** What floats over the page belongs to whatever has opened it. */
const FLOATING = '.dropdown-menu, .ov-popover-menu, .react-aria-Popover, .ov-base-modal-underlay, .ov-notices'

/** What isn't saved yet, as tablets throw pages away in the background. */
const drafts = new TabDrafts<Draft>('grouping')

/** Divides a class into groups. Its owner lists the students who are in none, by the `LIST_FILTER` event. */
export class StudentGroupingEditor extends ActionPanel {
  /**
   * Saving can change it, where the grouping got a new id. The fields are only declared, as a real
   * one could reset what `init` has set during the superclass's constructor.
   */
  declare groupingId: string
  declare isNew?: boolean
  /**
   * Also the limit for the number of groups.
   */
  declare studentsCount: number
  /** Replaced at every change, never changed in place. */
  declare grouping?: Draft
  /** As it was loaded or saved last. */
  declare _originalData?: string
  /**
   * Worked out anew at every change. The owner clears it after deleting the grouping, so that
   * leaving asks nothing.
   */
  declare dirtyGrouping: boolean
  declare actionSet: ActionSet
  /** In the owner's list, and in the groups. Only one of the two holds any. */
  declare selectedItems: StudentRecord[]
  declare selectedMembers: StudentRecord[]
  declare dragged?: StudentRecord[]
  declare hasFailed?: boolean
  declare isSaving?: boolean
  /**
   * The open question, shared by all who ask while it is open.
   */
  declare asking?: Promise<boolean>
  /** Ends the offer to bring a group back, which would come twice once all groups are others. */
  declare withdrawUndo?: () => void
  declare private draft: ReturnType<typeof drafts.forForm>

  override get EVENTS() {
    return {
      ...super.EVENTS,
      LIST_FILTER: 'list:filter',
      MEMBERS_SELECTED: 'members:selected',
      GROUPING_DELETE: 'grouping:delete',
      GROUPING_UPDATE: 'grouping:update',
      GROUPING_DUPLICATE: 'grouping:duplicate',
    }
  }

  override get elementCls(): string {
    return `${super.elementCls} ov-grouping-editor`
  }

  /** Selector of further areas whose clicks don't leave the editor. */
  get allowContainers(): string {
    return FLOATING
  }

  /**
   * One of the two is empty, so that their order doesn't matter.
   */
  get selection(): StudentRecord[] {
    return [...this.selectedItems, ...this.selectedMembers]
  }

  override init(options: object): void {
    super.init({ studentsCount: 0, dirtyGrouping: false, ...options })
    this.selectedItems = plain(this.selectedItems ?? [])
    this.selectedMembers = []
    this.draft = drafts.forForm()
    this.actionSet = this.createActionSet()
  }

  override afterRender(): void {
    super.afterRender()
    // Kept in a constant, because removing the listener needs the same function and the same
    // capture flag.
    const handleClick = this.proxy(this._onDocumentClicked)
    // In the capture phase it runs before the handlers of the clicked element, and can hold the
    // click back from them.
    document.body.addEventListener('click', handleClick, true)
    this.untilDestroyed(() => document.body.removeEventListener('click', handleClick, true))
    this.untilDestroyed(() => this.withdrawUndo?.())
    // An editor that is closed in the ordinary way leaves no draft behind; one whose page is
    // thrown away never gets here.
    this.untilDestroyed(this.draft.end)
    this.untilDestroyed(guardLeaving(() => this.dirtyGrouping, this.proxy(this._confirmExitGrouping)))
    void this._loadGrouping()
  }

  async _loadGrouping(): Promise<void> {
    this.hasFailed = false
    try {
      // Read before `setGrouping`, which finds nothing dirty and ends the draft. Applied after it,
      // the draft is compared with what the server holds now and so counts as unsaved.
      const begun = drafts.get(this.draftKey)
      this.setGrouping(await StudentGroupingService.getGroupingById(this.groupingId))
      if (begun) {
        // Its new groups get other keys than those that this page gives.
        this.change(toDraft(begun))
        this.filterItemList()
      }
      // The title field is drawn only once there is a grouping, hence the wait for the next frame.
      if (this.isNew) requestAnimationFrame(() => this.selectTitle())
    } catch {
      // The panel then shows the failure, and its retry runs this method again.
      this.hasFailed = true
    }
  }

  setGrouping(grouping: Grouping): void {
    this.withdrawUndo?.()
    const draft = toDraft(grouping)
    // Has to be set before `change`, which compares the draft with it.
    this._originalData = JSON.stringify(draft)
    this.selectedMembers = []
    this.change(draft)
    this.filterItemList()
  }

  /** The class's students are others now. */
  setStudents(students: StudentRecord[]): void {
    // Counts even before the grouping is loaded, as the limit for groups depends on it.
    this.studentsCount = students.length
    if (!this.grouping) return
    this.selectedMembers = this.selectedMembers.filter(({ id }) => students.some((student) => student.id === id))
    // Leavers go from both sides of the comparison, or their leaving would look like an unsaved
    // change. If Wei leaves and both had Dana and Wei in a group, both now have Dana alone and
    // nothing is dirty.
    this._originalData = JSON.stringify(withoutLeavers(JSON.parse(this._originalData!), students))
    this.change(withoutLeavers(this.grouping, students))
    this.filterItemList()
  }

  _onGroupingChanged(): void {
    // Compares text, so the order of groups, students and properties counts. A change that is
    // taken back exactly leaves nothing to save.
    this.dirtyGrouping = JSON.stringify(this.grouping) !== this._originalData
    if (this.dirtyGrouping) this.draft.keep(this.draftKey, this.grouping!)
    else this.draft.end()
    void this.loadItemActions(this.grouping, this.actionSet)
  }

  /**
   * An empty group changes nobody's place, so the list needs no new filter.
   */
  createGroup(): void {
    this.change(withNewGroup(this.grouping!, this.lang.class.grouping.newGroupName))
  }

  /**
   * Found by key, since a group that isn't saved has no id. Blanks stay while the teacher types;
   * saving trims them.
   */
  renameGroup({ key }: DraftGroup, name: string): void {
    this.changeGroups(this.grouping!.studentGroups.map((group) => (group.key === key ? { ...group, name } : group)))
  }

  removeGroup(group: DraftGroup): void {
    const { studentGroups } = this.grouping!
    // Taken before the removal, as the undo needs the old place.
    const index = studentGroups.findIndex(({ key }) => key === group.key)
    this.changeGroups(studentGroups.toSpliced(index, 1))
    this.selectedMembers = []
    this.filterItemList()
    // An empty group is quickly made again, so there is no offer to undo.
    if (group.students.length === 0) return
    const undo = () => {
      // Works on the draft of that moment, so that later changes stay. B, removed from A, B, C,
      // has index 1; if N has been added in front since, N, A, C becomes N, B, A, C.
      this.change(withGroupBack(this.grouping!, group, index))
      this.filterItemList()
    }
    this.withdrawUndo = offerUndo(stringFormat(this.lang.class.grouping.groupRemoved, group.name), undo)
  }

  addItemsToGroup(students: StudentRecord[], group?: DraftGroup): void {
    // Without a group there is no key, and the students are only taken out.
    this.change(withStudentsMoved(this.grouping!, students, group?.key))
    this.selectedMembers = []
    this.toggleOverlays(false)
    // With a single id the list selects whoever moves up. If Ben goes from Ana, Ben, Cem, his
    // place 1 now holds Cem. Students taken out of groups pass no ids, so nobody is offered.
    this.filterItemList(group && students.map(({ id }) => id))
  }

  removeItemsFromGroups(students: StudentRecord[]): void {
    this.addItemsToGroup(students)
  }

  onSelectionChange(students: StudentRecord[]): void {
    this.selectedItems = students
    // An empty selection must leave the members alone: `selectMembers` makes the owner clear its
    // list, and that comes back here with no students.
    if (students.length > 0) this.selectedMembers = []
  }

  selectMembers(students: StudentRecord[]): void {
    this.selectedMembers = students
    this.selectedItems = []
    this.trigger(this.EVENTS.MEMBERS_SELECTED)
  }

  /** While students are dragged, the groups show that they take them. */
  toggleOverlays(isShown: boolean, students = this.selectedItems): void {
    this.dragged = isShown ? students : undefined
  }

  /** `ids` are those that have just been put into a group; `filter` lets those pass who are in none. */
  filterItemList(ids: string[] = []): void {
    // The filter holds the groups as they are now, so it has to be sent again whenever somebody
    // changes place.
    const grouped = new Set(groupedStudents(this.grouping!).map(({ id }) => id))
    this.trigger(this.EVENTS.LIST_FILTER, { ids, filter: ({ id }: { id: string }) => !grouped.has(id) })
  }

  /** True when nothing is unsaved, or the user has given it up. */
  async _confirmExitGrouping(): Promise<boolean> {
    if (!this.dirtyGrouping) return true
    const { resetMsg, yesBtn, noBtn } = this.lang.class.grouping
    const { title } = this.lang.core.confirmation
    // A click elsewhere and a change of route can both ask; the second waits for the dialog that
    // is already open.
    this.asking ??= confirm({ title, msg: resetMsg, yesText: yesBtn, noText: noBtn, isFinal: true })
    const isGivenUp = await this.asking
    this.asking = undefined
    // Goes back to the last stored state, which also ends the kept draft.
    if (isGivenUp) this.setGrouping(JSON.parse(this._originalData!))
    return isGivenUp
  }

  /** A click elsewhere waits for the answer, and then does what it was meant to. */
  _onDocumentClicked(event: MouseEvent): void {
    const target = event.target as Element
    const column = this.element?.closest('.middle-right-wrap') ?? this.element
    // An element that has already left the page lies in no column, and would be taken for a click
    // elsewhere.
    if (!this.dirtyGrouping || !target.isConnected || column?.contains(target) || target.closest(this.allowContainers))
      return
    event.preventDefault()
    event.stopPropagation()
    // The repeated click passes this same listener, but by then nothing is dirty and it goes
    // through.
    void this._confirmExitGrouping().then((isGivenUp) => isGivenUp && target instanceof HTMLElement && target.click())
  }

  async _onSaveClick(): Promise<void> {
    const { newGroupName, errors } = this.lang.class.grouping
    const draft = this.grouping
    if (!draft || this.isSaving) return
    // A name of blanks alone becomes the default name for new groups.
    const studentGroups = draft.studentGroups.map((group) => ({ ...group, name: group.name.trim() || newGroupName }))
    this.isSaving = true
    // A group brought back during the request would be missing from the answer that replaces the
    // draft.
    this.withdrawUndo?.()
    try {
      const grouping = await StudentGroupingService.saveGroups({ ...draft, studentGroups })
      this.setGrouping(grouping)
      // One that was deleted elsewhere has been stored anew.
      if (grouping.id !== draft.id) showNotice({ text: this.lang.core.restored })
      // Later drafts and requests have to use the new id.
      this.groupingId = grouping.id
      // Comes after `setGrouping`, so that listeners find the editor with nothing unsaved.
      this.trigger(this.EVENTS.GROUPING_UPDATE, { grouping, formerId: draft.id })
    } catch (failure) {
      // The draft stays as it was and is still dirty, so that saving can be tried again.
      showRefusal(failure, errors.save)
    }
    this.isSaving = false
  }

  _onClearGroupsClick(): void {
    // Only the draft loses its groups; until saving, a reset brings the stored ones back.
    this.changeGroups([])
    this.selectedMembers = []
    this.filterItemList()
  }

  override _panelContent(): ReactNode {
    const { grouping } = this
    const texts = this.lang.class.grouping
    if (this.hasFailed) return <ListFailure onRetry={() => void this._loadGrouping()} />
    if (!grouping) return null
    return (
      // What is changed while the answer is on its way would be lost with it.
      <div className="ov-stack" inert={this.isSaving}>
        <TextField
          label={texts.titleLabel}
          maxLength={255}
          value={grouping.name}
          onChange={(name) => this.change({ ...grouping, name })}
        />
        {grouping.studentGroups.length === 0 && <p className="ov-class-note">{texts.noGroups}</p>}
        <div className="ov-grouping-editor__groups">
          {grouping.studentGroups.map((group, index) => (
            <GroupCard key={group.key} editor={this} group={group} number={index + 1} />
          ))}
        </div>
      </div>
    )
  }

  /**
   * With the user's id in it, a draft isn't offered to somebody else who signs in on the same tab.
   */
  private get draftKey(): string {
    return `${PageUser.id} ${this.groupingId}`
  }

  private createActionSet(): ActionSet {
    const texts = this.lang.class.grouping
    const { GROUPING_DUPLICATE, GROUPING_DELETE } = this.EVENTS
    return {
      SAVE: {
        actionText: texts.saveBtn,
        actionIcon: 'button-primary check',
        // A title of blanks trims to an empty string, which keeps saving disabled.
        enabled: ({ name }: Draft) => this.dirtyGrouping && name.trim(),
        handler: () => this._onSaveClick(),
      },
      ADD: {
        actionText: texts.addGroup,
        actionIcon: 'plus',
        isAlwaysShown: true,
        // No more groups than students: with five students, four groups allow another one and five
        // don't.
        enabled: ({ studentGroups }: Draft) => studentGroups.length < this.studentsCount,
        handler: () => this.createGroup(),
      },
      RESET: {
        actionText: texts.reset,
        actionIcon: 'rotate-left',
        enabled: () => this.dirtyGrouping,
        handler: () => this._confirmExitGrouping(),
      },
      CLEAR: {
        actionText: texts.clearGroups,
        actionIcon: 'wipe-it',
        enabled: ({ studentGroups }: Draft) => studentGroups.length > 0,
        handler: () => this._onClearGroupsClick(),
      },
      DUPLICATE: {
        actionText: texts.duplicateGrouping,
        actionIcon: 'duplicate',
        // The service copies by id and knows nothing of the draft, so unsaved changes have to be
        // given up first; if the user keeps them, nothing is duplicated.
        handler: async () => (await this._confirmExitGrouping()) && this.trigger(GROUPING_DUPLICATE),
      },
      DELETE: { actionText: texts.deleteGrouping, actionIcon: 'trash-o', handler: () => this.trigger(GROUPING_DELETE) },
    }
  }

  /**
   * Within this class the one place that replaces `grouping`, so that dirtiness, kept draft and
   * actions stay in step with it.
   */
  private change(draft: Draft): void {
    this.grouping = draft
    this._onGroupingChanged()
  }

  private changeGroups(studentGroups: DraftGroup[]): void {
    this.change({ ...this.grouping!, studentGroups })
  }

  private selectTitle(): void {
    // The title is the first input of the panel. If it isn't drawn, nothing happens.
    const field = this.panelBodyDOM?.querySelector('input')
    field?.focus()
    field?.select()
  }
}
