import { plain } from '#drive/plain.ts'
import type { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'
import type { ClassInfo } from './ClassInfo.ts'
import { ClassModule } from './ClassModule.tsx'
import { ClassPageHeader, HEADER_EVENTS } from './ClassPageHeader.tsx'

/** The base of the views of one class: the header above columns that a subclass fills after the base's `afterRender`. */
export class ClassPageView extends ClassModule {
  declare classInfo: ObservableRecord & ClassInfo
  declare header?: ClassPageHeader

  override get EVENTS() {
    return { ...super.EVENTS, ...HEADER_EVENTS, ITEM_LIST_EMPTY: 'item-list:empty' }
  }

  /** A plain copy of `classInfo`, to pass on. */
  get context(): ClassInfo {
    return plain<ClassInfo>(this.classInfo)
  }

  override afterRender(): void {
    super.afterRender()
    this.header = new ClassPageHeader({ classInfo: this.context })
    for (const event of Object.values(HEADER_EVENTS)) this.bubble(event, this.header)
    void this.renderTop(this.header)
  }

  /** Smaller pages begin with a list alone. */
  protected get hasRoomForDetail(): boolean {
    return this.pageResolution === this.RESOLUTIONS.LARGE
  }

  /** Brings the right column forward, or takes it away. */
  protected showDetail(isShown: boolean): void {
    this.focusColumn(isShown ? this.COLUMNS.RIGHT! : this.COLUMNS.MIDDLE!)
    this.hideRightColumn = !isShown
  }

  override redrawState(): void {
    this.header?.fit(this.pageResolution === this.RESOLUTIONS.SMALL)
  }
}
