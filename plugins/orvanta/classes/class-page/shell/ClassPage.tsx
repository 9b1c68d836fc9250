/*
 * Puts the class tree in the left column and swaps the view beside it whenever the tree or the
 * current view asks for another. Both sides raise events that are bound here to handlers, and a
 * request for another view ends in `show`, which loads the view's class, destroys the old view and
 * renders the new one. `showing` is the promise of that swap, so code that needs the new view must
 * await it before reading `shown`. `hasTask` and `isBuilding` are shared state: they decide which
 * history step a focused column makes and what going back does.
 */
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { reloadWhenBack } from '#foundation/routing/reloadWhenBack.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { findPageItem } from '#frame/header/findPageItem.ts'
import { MastHeadItems } from '#frame/header/MastHeadItems.ts'
import type { Grouping, SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { LegacyView, ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { EventHandler } from '#ui-kit/legacy/core/ObservableRecord.ts'
import { ModuleLayout } from '#ui-kit/legacy/layouts/ModuleLayout.tsx'
import { BodyWrapperLayout } from '#ui-kit/legacy/layouts/pageViews.tsx'
import type { SavedGrouping } from '../groupings/GroupingPageView.ts'
import type { ClassRosterView } from '../roster/ClassRosterView.tsx'
import { ClassTreeView, type Selection } from '../tree/ClassTreeView.tsx'
import { folderId, NODE_TYPES } from '../tree/nodes.ts'
import type { Place } from '../tree/steps.ts'
import { ClassModule, viewOf } from './ClassModule.tsx'
import { mayAddStudents } from './classRules.ts'
import { NODE_VIEWS } from './NODE_VIEWS.ts'

type OfClass = { item: SectionRecord }

/** The class tree beside the view of its selected node. The two never call each other: the page passes on what they say. */
export default class ClassPage extends BodyWrapperLayout {
  declare tree: ClassTreeView
  declare shown?: LegacyView
  /** Settles when the newest view stands. */
  declare showing?: Promise<void>
  declare loads: NewestRead
  /** The newest view's code has gone with an update of the school, so the page is about to load anew. */
  declare stayHere?: () => void
  /** Shows the newest view after all, if it has failed to load. */
  declare tryAgain?: () => void
  /** A form or the like is shown, which belongs to no node. */
  declare hasTask?: boolean
  /** The newest view is still being built, and brings its columns forward by itself. */
  declare isBuilding?: boolean

  override init(options: object): void {
    super.init({ bodyWrapperCls: 'ov-body-wrapper ov-class-page', ...options })
    this.loads = new NewestRead()
    // Wrapped in a function so that `stayHere` is read at destruction, when the latest failed load
    // may have set it.
    this.untilDestroyed(() => this.stayHere?.())
  }

  override afterRender(): void {
    super.afterRender()
    this.tree = new ClassTreeView()
    const { EVENTS } = this.tree
    // Bound before the tree is rendered, so that an event it raises while rendering already has
    // its handler.
    listen(this.tree, {
      [EVENTS.TREE_SELECTION_CHANGED]: (selection: Selection) => this.showNode(selection),
      // A second click on the selected node repeats a load that failed. Otherwise the view already
      // stands and only needs to come forward.
      [EVENTS.TREE_SELECTION_RECLICK]: () => (this.tryAgain ? this.tryAgain() : this.focusColumn('MIDDLE')),
      [EVENTS.PART_CHANGED]: ({ part }: Pick<Place, 'part'>) => this.followPart(part),
      [EVENTS.CLEAR_SELECTION]: () => this.showEnrolment(),
      [EVENTS.LOAD_ENROLL_CLASS]: () => this.showEnrolment(),
      [EVENTS.CLASS_EDIT]: ({ item }: Partial<OfClass>) => this.showForm(item),
      [EVENTS.STUDENT_ADD]: ({ item }: OfClass) => this.addStudents(item),
      [EVENTS.DELIVER]: ({ item }: OfClass) => this.showDelivery(item),
      [EVENTS.IMPORT_GOOGLE_CLASSROOM]: () => this.showImport(),
    })
    void this.renderLeft(this.tree)
  }

  /** What the views raise. After "item-list:empty" a tab shows its empty state by itself. */
  private get viewEvents(): Record<string, EventHandler> {
    const { tree } = this
    // Takes no argument, so the payload of the event isn't passed on as a saved class.
    const goBack = () => tree._onUpdateClassTree()
    return {
      'crumb:navigate': ({ item }: { item: string }) => tree.showNode(item),
      'page:updatetree': ({ savedClass }: { savedClass?: SectionRecord }) => tree._onUpdateClassTree(savedClass),
      'create:class': () => this.showForm(),
      'assignment:choose': ({ item }: OfClass) =>
        this.showDelivery(item, { resourceBrowserSelectableFiltersFilters: [] }),
      'delivery:cancel': goBack,
      'import:complete': () => tree.reload(),
      dispose: goBack,
      'column:focused': ({ column }: { column: number }) => this.keepPart(column),
      'student:add': ({ item }: OfClass) => this.addStudents(item),
      'addStudents:click': () => this.roster?.showAddPanel(),
      'parents:invite': ({ student }: { student?: StudentRecord }) => this.roster?.showInvitePanel(student),
      'syncClass:click': ({ item, onDone }: OfClass & { onDone: () => void }) => tree.syncClass(item).then(onDone),
      'grouping:update': (saved: SavedGrouping) => tree.takeSavedGrouping(saved),
      'grouping:duplicate': ({ grouping }: { grouping: Grouping }) => tree.addGrouping(grouping),
      'grouping:delete': ({ groupingId }: { groupingId: string }) => tree.removeGrouping(groupingId),
    }
  }

  /**
   * Undefined unless the current view is a roster, so the handlers that use it with `?.` do
   * nothing while another view stands.
   */
  private get roster(): ClassRosterView | undefined {
    return this.shown?.get('classInfo.type') === NODE_TYPES.ROSTER ? (this.shown as ClassRosterView) : undefined
  }

  /**
   * A node with `classDetail` hands its view a `classInfo`, in which `classDetail` and `path`
   * replace fields of the same name in the item. Other nodes' views get empty options. `hasTask`
   * is reset here because a selected node takes the place of a form.
   */
  private showNode({ item, classDetail, path }: Selection): void {
    const headerEntry = findPageItem(MastHeadItems.getNavigationItems(), '/class')
    if (classDetail) headerEntry?.config?.['class:changed']?.({ item: { type: 'SECTION', id: item.classId } })
    this.hasTask = false
    this.show(NODE_VIEWS[item.type], classDetail ? { classInfo: { ...item, classDetail, path } } : {})
  }

  /**
   * Without a record, as "create:class" calls it, the form starts with no `classInfo`.
   */
  private showForm(classInfo?: SectionRecord): void {
    this.showTask(async () => (await import('./ClassAddEditView.tsx')).ClassAddEditView, { classInfo })
  }

  /**
   * No tree node stands for a delivery, so its `classInfo` is put together here from the class
   * record. The path keeps the order from the top down: a class titled "Biology" gives "Biology",
   * then the text of the deliver action.
   */
  private showDelivery(classDetail: SectionRecord, filters?: object): void {
    const { id, title, classCode } = classDetail
    const path = [
      { id, text: title },
      { id: '', text: this.lang.class.tree.teacher.actions.deliver },
    ]
    const classInfo = { id, classId: id, type: NODE_TYPES.CLASS, text: title, classCode, classDetail, path }
    const load = async () => (await import('../delivered/ClassDeliveryPage.tsx')).ClassDeliveryPage
    this.showTask(load, { classInfo, ...filters })
  }

  private showImport(): void {
    const load = async () => (await import('../forms/google/GoogleClassroomImportPage.tsx')).GoogleClassroomImportPage
    this.showTask(load, { googleClassroomConnected: this.tree.googleClassroomConnected })
  }

  /**
   * Selecting the roster node starts a load, so `showing` is awaited only after the tree has
   * answered. That promise also settles after a failed load, and the user may have moved on by
   * then, so the roster must belong to this very class before its panel opens.
   */
  private async addStudents(section: SectionRecord): Promise<void> {
    await this.tree.showNode(folderId(section.id, NODE_TYPES.ROSTER))
    await this.showing
    if (mayAddStudents(section) && this.roster?.classInfo.classId === section.id) this.roster.showAddPanel()
  }

  /** A student who has no class yet. */
  private showEnrolment(): void {
    const { empty, enroll } = this.lang.class.student
    const handleClick = () => {
      // The tree may be covered on a small page, so its column comes forward before the code entry
      // gets the focus.
      this.focusColumn('LEFT')
      this.tree.focusCodeEntry()
    }
    const invitation = viewOf(() => (
      <EmptyState wrapperCls="p-icon-mortar-board" title={empty.header} description={empty.description}>
        <Button buttonType={1} text={enroll} action={handleClick} />
      </EmptyState>
    ))
    // `ClassModule` is already loaded, yet it goes through `show` too, so that it takes its turn
    // among other requests. Its centre can be filled only once it stands, hence the wait on
    // `showing`.
    this.show(async () => ClassModule, { hideRightColumn: true })
    void this.showing?.then(() => this.shown instanceof ClassModule && this.shown.renderCenter(invitation))
  }

  /** What belongs to no node. */
  private showTask(load: () => Promise<ViewClass>, options: object): void {
    // The step "more" is recorded here by hand, because `keepPart` ignores columns focused while
    // the view is being built. `hasTask` stays true afterwards, so a middle column focused later
    // is recorded as "more" as well.
    this.tree.clearSelection()
    this.hasTask = true
    this.tree.keepPart('more')
    this.show(load, options)
  }

  private show(load: () => Promise<ViewClass>, options: object): void {
    const replace = async (View?: ViewClass) => {
      // Without a view class there is nothing to swap in, and a page destroyed during the load
      // must not build one. The current view is left alone in both cases.
      if (!View || this.isDestroyed) return
      this.isBuilding = true
      // The old view goes only now, so it stays in place while the new one loads and also when
      // that load fails.
      this.shown?.destroy()
      this.shown = new View(options)
      listen(this.shown, this.viewEvents)
      await this.renderCenter(this.shown)
      // A tree that is in front stays in front. `isBuilding` is still true here, so this focus
      // makes no step in the history.
      this.focusColumn(this.tree.isInFront ? 'LEFT' : 'MIDDLE')
      this.isBuilding = false
      this.showWaiting(false)
    }
    // A new request calls off the reload that an earlier failure may have left waiting, and drops
    // that failure's retry.
    this.stayHere?.()
    this.tryAgain = undefined
    this.showWaiting(true)
    // Failures of the load and of the build are both caught at the end of this chain, so whoever
    // awaits `showing` carries on after them.
    this.showing = this.loads
      .run(load)
      .then((loaded) => replace(loaded?.answer))
      .catch((error: unknown) => {
        ErrorLog.error('ClassPage -> show', error)
        this.showWaiting(false)
        showError(this.lang.class.tree.loadError)
        this.stayHere = reloadWhenBack(error)
        // Keeps the same loader and options, so a click on the selected node asks for exactly the
        // view that failed.
        this.tryAgain = () => this.show(load, options)
      })
  }

  /** On the page itself, as a phone shows only the tree meanwhile. */
  private showWaiting(isWaiting: boolean): void {
    this.centerContainerDOM?.parentElement?.classList.toggle('ov-waiting', isWaiting)
  }

  /** The columns that cover each other on smaller pages make a step each in the browser's history. */
  private keepPart(column: number): void {
    const { shown, tree } = this
    // A view without columns has no steps to record.
    if (this.isBuilding || !(shown instanceof ModuleLayout)) return
    const { SMALL, LARGE } = shown.RESOLUTIONS
    // The right column is a step of its own only where it covers the middle one. On a large page
    // or in the dual layout, focusing it gives '' unless a form is shown.
    const hasTurns = shown.pageResolution !== LARGE && shown.layout !== shown.LAYOUT_TYPES.DUAL_HANDLE
    // On a small page the left column gives "tree"; on larger ones it records nothing, as the tree
    // doesn't cover the view there.
    if (column === shown.COLUMNS.LEFT) shown.pageResolution === SMALL && tree.keepPart('tree')
    else tree.keepPart(this.hasTask || (column === shown.COLUMNS.RIGHT && hasTurns) ? 'more' : '')
  }

  /** The user has gone back or forward. Details and forms don't come back. */
  private followPart(part: Place['part']): void {
    // An open panel, or a form whose step "more" has been left, makes the tree show its node
    // again. In the other cases the view stays and only a column comes forward: "tree" gives the
    // left one, '' and "more" the middle one.
    const hasPanel = this.shown instanceof ModuleLayout && this.shown.promptableStack.length > 0
    // The tree asks for what is unsaved before it shows its node anew.
    if (hasPanel || (this.hasTask && part !== 'more')) void this.tree._onUpdateClassTree()
    else this.focusColumn(part === 'tree' ? 'LEFT' : 'MIDDLE')
  }

  /** Small pages show the tree or the view. */
  private focusColumn(column: 'LEFT' | 'MIDDLE'): void {
    if (this.shown instanceof ModuleLayout) this.shown.focusColumn(this.shown.COLUMNS[column]!)
  }
}

function listen(view: LegacyView, handlers: Record<string, EventHandler>): void {
  for (const [event, handler] of Object.entries(handlers)) view.bind(event, handler)
}
