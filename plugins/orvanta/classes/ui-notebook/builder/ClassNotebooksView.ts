/*
 * Shows a class's notebooks inside the drive's browser view, under the header of the class page.
 * The base view asks the two factory methods for its list and its details panel; rendering then
 * adds the header and, once the view is ready, loads the list. `classInfo` has to be set before
 * either happens, as the header and the list's class id are both taken from it.
 */
import './class-notebooks.css'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import type { ResourceDetailPanel } from '#drive/details/ResourceDetailPanel.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { ResourceBrowserView } from '#drive/page/ResourceBrowserView.ts'
import { plain } from '#drive/plain.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { ClassInfo } from '../../class-page/shell/ClassInfo.ts'
import { ClassPageHeader } from '../../class-page/shell/ClassPageHeader.tsx'
import { ClassNotebookList } from './ClassNotebookList.tsx'

/** A class's notebooks tab: the drive's list and details, without its search. */
export class ClassNotebooksView extends ResourceBrowserView {
  declare classInfo: ClassInfo
  declare header?: ClassPageHeader

  override get elementCls(): string {
    return `${super.elementCls} ov-class-view ov-class-notebooks`
  }

  override init(options: object): void {
    super.init({ initialIgnoreProviderLoad: true, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    this.header = new ClassPageHeader({ classInfo: plain(this.classInfo) })
    this.bubble(this.header.EVENTS.CRUMB_NAVIGATE, this.header)
    void this.renderTop(this.header)
    this.focusColumn(this.COLUMNS.MIDDLE!)
    // The view may have gone by the time `ready` resolves, so it is checked then and not before.
    void this.ready.then(() => this.view && this.resourceList.load({}))
  }

  override redrawState(): void {
    super.redrawState()
    // The header is missing until `afterRender` has made it, and a redraw before that skips it.
    this.header?.fit(this.pageResolution === this.RESOLUTIONS.SMALL)
  }

  override _createResourceList(): ClassNotebookList {
    // The tab's id may carry a suffix that the service's class id lacks: '42-NOTEBOOKS' gives
    // '42', and a plain '42' stays as it is.
    const list = new ClassNotebookList({ sectionId: this.classInfo.id.replace(/-NOTEBOOKS$/, '') })
    this.registerEvents(list)
    return list
  }

  override _createResourceDetail(): ResourceDetailPanel {
    const detail = super._createResourceDetail()
    const handler = (item: ListedItem) => AppRouter.navigate(builderRouteOf(item) ?? '')
    const EDIT = {
      actionText: this.lang.drive.details.actions.editNotebook,
      actionIcon: 'pencil',
      handler,
    }
    // `Object.assign` returns the very panel that the base has made, now with editing as the one
    // action in its set.
    return Object.assign(detail, { actionSet: { EDIT }, disableLocationLink: true })
  }
}
