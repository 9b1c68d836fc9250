import { LegacyView } from '../core/LegacyView.tsx'

/** The base of the older screens' toolbars. */
export class ToolbarView extends LegacyView {
  override get EVENTS() {
    return { ...super.EVENTS, TOOLBAR_CLICKED: 'toolbar:clicked' }
  }

  /** Where a toolbar enables and disables its tools. */
  checkToolbarStatus(..._selected: unknown[]): void {}
}
