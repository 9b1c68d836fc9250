/*
 * Draws the status of all classes in the centre column and passes a wish for a new class on as the
 * CREATE_CLASS event.
 */
import { ClassStatusColumn } from '../status/ClassStatusColumn.tsx'
import { ClassModule, viewOf } from './ClassModule.tsx'

/** How the work of all a teacher's classes stands. */
export class OverviewView extends ClassModule {
  override get EVENTS() {
    return { ...super.EVENTS, CREATE_CLASS: 'create:class' }
  }

  override init(options: object): void {
    // The options are spread last, so a layout or hideRightColumn given by the caller wins.
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, hideRightColumn: true, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    this.renderTitle(() => this.lang.class.tree.overview)
    void this.renderCenter(
      viewOf(() => <ClassStatusColumn onCreateClass={() => this.trigger(this.EVENTS.CREATE_CLASS)} />),
    )
  }
}
