import type { ReactNode } from 'react'
import { ModalWindow } from '../../modals/ModalWindow.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { ViewSlot } from '../core/ViewSlot.tsx'

export interface WindowOptions {
  title?: string
  /** In pixels; left out, as wide as the kit's dialogs. */
  width?: number
  wrapperCls?: string
  /** A cross in the corner; Escape closes the window too. */
  closable?: boolean
  /** What the window shows; an older view is rendered into it and stays its owner's. */
  content?: ReactNode | LegacyView
  onOpen?: () => unknown
  /** The window has been closed, whoever did it. */
  onClose?: () => unknown
  /** A click beside the window. */
  onOverlayClick?: () => unknown
}

/** A dialog as an object: made once, then opened and closed as often as needed, until it is destroyed. */
export class WindowView extends LegacyView {
  declare title: string
  declare width?: number
  declare wrapperCls?: string
  declare closable: boolean
  declare content?: ReactNode | LegacyView
  declare onOpen?: () => unknown
  declare onClose?: () => unknown
  declare onOverlayClick?: () => unknown
  declare isOpen: boolean

  override init(options: WindowOptions): void {
    super.init({ title: '', closable: true, isOpen: false, ...options })
    void this.render()
  }

  open(): this {
    if (this.isOpen) return this
    this.set('isOpen', true)
    this.onOpen?.()
    return this
  }

  /** Windows always open in the middle of the page. */
  center(): this {
    return this
  }

  close(): void {
    if (!this.isOpen) return
    this.set('isOpen', false)
    this.onClose?.()
  }

  /** The cross or Escape. */
  handleUserClose(): void {
    this.close()
  }

  /** What stands below the title. */
  _windowContent(): ReactNode {
    const { content } = this
    return content instanceof LegacyView ? <ViewSlot onMount={(element) => showView(content, element)} /> : content
  }

  override _tplContent(): ReactNode {
    if (!this.isOpen) return null
    return (
      <ModalWindow
        title={this.title}
        closable={this.closable}
        wrapperCls={['modal-window', this.width && 'mod-fit', this.wrapperCls].filter(Boolean).join(' ')}
        onClose={() => this.handleUserClose()}
        promiseOverlayDidClick={() => this.onOverlayClick?.()}
      >
        <div className="ov-window-view" style={{ width: this.width }}>
          {this._windowContent()}
        </div>
      </ModalWindow>
    )
  }
}

function showView(view: LegacyView, element: HTMLElement): () => void {
  void view.render(element)
  // The view outlives the open window: it is shown again when the window opens again.
  return () => view.element?.remove()
}
