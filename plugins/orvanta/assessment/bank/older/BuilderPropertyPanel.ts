import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'

/** The base of the older panels that show one record. */
export class BuilderPropertyPanel<Params = unknown> extends ActionPanel {
  /** The last load that came before the panel was drawn. */
  declare heldLoad?: { params: Params }

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_CHANGED: 'builder-property:changed', ITEM_SAVED: 'builder-item:saved' }
  }

  override load(params: Params): void {
    if (this.view) this._load(params)
    else this.heldLoad = { params }
  }

  override afterRender(): void {
    super.afterRender()
    const held = this.heldLoad
    this.heldLoad = undefined
    if (held) this._load(held.params)
  }

  /** Its templates bring their own buttons. */
  override async renderFormAction(): Promise<void> {}

  _load(_params: Params): void {}

  isDirty(): boolean {
    return true
  }
}
