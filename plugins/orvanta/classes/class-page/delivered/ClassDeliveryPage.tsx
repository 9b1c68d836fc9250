/*
 * Shows a drive chooser in the centre and the class summary at the right, and delivers what the
 * teacher picks. Rights and the page's options decide in `afterRender` which kinds can be picked.
 * An assignment then goes to the planner's form, and anything else is presented to the class at
 * once. Closing the chooser and saving the form both leave the page through `DELIVERY_CANCEL`.
 */
import { mayBuild, mayPresent } from '#drive/builderRoutes.ts'
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { plain } from '#drive/plain.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { viewOf } from '../shell/ClassModule.tsx'
import { ClassPageView } from '../shell/ClassPageView.ts'
import { isTeacherGenerated } from '../shell/classRules.ts'
import { ClassSummaryView } from '../tree/ClassSummaryView.tsx'
import { presentToClass } from './presentToClass.ts'

/** Lets the teacher choose something in the drive, and presents or assigns it to the class. */
export class ClassDeliveryPage extends ClassPageView {
  declare resourceBrowserSelectableFiltersFilters?: string[]
  declare resourceBrowserContentFilters?: string[]
  declare turnOffTeacherGenerated?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, DELIVERY_CANCEL: 'delivery:cancel' }
  }

  override get elementCls(): string {
    return `${super.elementCls} ov-class-delivery`
  }

  override init(options: object): void {
    // The options come last, so a caller can still ask for another layout.
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    const { classDetail } = this.context
    // Even kinds that the caller names are dropped if the user may not present them.
    const presented = (this.resourceBrowserSelectableFiltersFilters ?? ['ASSESSMENT', 'LESSON']).filter(mayPresent)
    // Categories and communities are listed but are not among the selectable kinds. A caller's own
    // list replaces this one whole, folders included.
    const listed = this.resourceBrowserContentFilters ?? [...presented, 'CATEGORY', 'MICRO_COMMUNITY']
    // Three conditions must hold together, and only then is `ASSIGNMENT` added to both filters.
    const canAssign = !this.turnOffTeacherGenerated && !isTeacherGenerated(classDetail) && mayBuild('ASSIGNMENT')
    const assigned = canAssign ? ['ASSIGNMENT'] : []
    const dialog = new ResourceSelectDialog({
      title: this.lang.class.deliverTitle,
      selectable: 'single',
      selectableFilters: [...presented, ...assigned],
      contentFilters: [...listed, ...assigned],
      useContentFilters: true,
      providerFilters: [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.MICRO_COMMUNITY],
      autoCloseOnSelect: false,
    })
    dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item: ListedItem }) => this.deliver(plain(item)))
    // The chooser's end is the page's end, which is why a selection must not close it by itself.
    this.bubble(dialog.EVENTS.DISPOSE, dialog, this.EVENTS.DELIVERY_CANCEL)
    void this.renderCenter(dialog)
    void this.renderRight(
      viewOf(() => <ClassSummaryView classInfo={classDetail} />),
      true,
    )
  }

  private async deliver(item: ListedItem): Promise<void> {
    // This returns before the `try`, so the message below is only for the planner's form.
    if (item.objectType !== 'ASSIGNMENT') return presentToClass(item, this.classInfo.classId)
    try {
      // The form is fetched only once an assignment has been picked, and a failed fetch ends in
      // the same `catch` as a failed prompt.
      const { PlannerEventForm } = await import('#assignments/planner/PlannerEventForm.tsx')
      const form = new PlannerEventForm({ selectedResource: item, selectedClass: this.context, showInCenter: true })
      this.bubble(form.EVENTS.CALENDAR_ASSIGNMENT_EVENT_SAVED, form, this.EVENTS.DELIVERY_CANCEL)
      await this.prompt(form, true)
    } catch (failure) {
      showRefusal(failure, this.lang.class.tree.loadError)
    }
  }
}
