import type { ReactNode } from 'react'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ModuleLayout } from '#ui-kit/legacy/layouts/ModuleLayout.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import type { ConfigSearchBar } from './ConfigSearchBar.tsx'

/** The base of the setup's modules: a list, perhaps under a search bar, and beside it the selected row. */
export abstract class SetupListView<Row = never> extends ModuleLayout {
  /** Nothing is listed before the page has named it. */
  declare node?: SetupNode
  declare selected?: Row
  declare searchBar?: ConfigSearchBar

  override get elementCls(): string {
    return `${super.elementCls} ov-resource-browser`
  }

  /** What a list tells. Small pages leave it for the details only when the user asks. */
  get listEvents() {
    return { onSelect: this.proxy(this.select), onOpen: this.proxy(this.openDetailPanel) }
  }

  override afterRender(): void {
    super.afterRender()
    void this.renderCenter(this.searchBar, true)
    void this.renderCenter(this._createList(), true)
    void this.renderRight(this._createDetail(), true)
    if (this.node) this.load(this.node)
  }

  setItem(node: SetupNode): void {
    this.node = node
  }

  override load(node: SetupNode): void {
    this.setItem(node)
    this.searchBar?.reset()
    this.focusColumn(this.COLUMNS.MIDDLE!)
  }

  select(row?: Row): void {
    this.selected = row
  }

  override destroy(): void {
    this._destroyProperty(this.searchBar)
    super.destroy()
  }

  protected _createList(): LegacyView {
    return new LegacyView({ _tplContent: () => this.node && this._listContent(this.node) })
  }

  protected _createDetail(): LegacyView {
    return new LegacyView({ _tplContent: () => this.selected && this._detailContent(this.selected) })
  }

  protected _listContent(_node: SetupNode): ReactNode {
    return null
  }

  protected _detailContent(_row: Row): ReactNode {
    return null
  }
}
