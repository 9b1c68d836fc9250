/*
 * Shows a message given as HTML, sanitised whenever it is drawn, above a single button, while
 * `WindowView` does the opening and closing. The options become fields in `init`, and the content
 * is bound to `bodyDOM`, where `focus` later looks for an input.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { ModalWindowBody, ModalWindowFooter } from '../../modals/ModalWindow.tsx'
import { bind } from '../binders/binders.tsx'
import { type WindowOptions, WindowView } from './WindowView.tsx'

export interface MessageWindowOptions extends WindowOptions {
  /** HTML. */
  msg?: string
  btnText?: string
  /** The button was pressed; the owner closes the window. */
  submit?: () => unknown
}

/** A short notice with one button. */
export class MessageWindow extends WindowView {
  declare msg: string
  declare btnText: string
  declare submit?: () => unknown
  declare bodyDOM?: HTMLElement

  override init(options: MessageWindowOptions): void {
    const { closeLabel: btnText } = lang.elementModal
    // The options come last and replace the defaults, even where a key is present with the value
    // undefined.
    super.init({ msg: 'Please enter a lesson name', btnText, ...options } as WindowOptions)
  }

  /** Moves the focus to the first field, once the window stands. */
  focus(): void {
    // `bodyDOM` is read only when the 500 ms are over. Without content or an input by then,
    // nothing happens.
    const timer = setTimeout(() => this.bodyDOM?.querySelector('input')?.focus(), 500)
    // Keeps the timer from firing after the window has been destroyed.
    this.untilDestroyed(() => clearTimeout(timer))
  }

  /**
   * Replaces the inherited content entirely, so a `content` option isn't shown here.
   */
  override _windowContent(): ReactNode {
    return (
      <div {...bind(this, { element: 'bodyDOM' })}>
        <ModalWindowBody>
          {/* biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised */}
          <p dangerouslySetInnerHTML={{ __html: HtmlSanitizer.sanitize(this.msg) }} />
        </ModalWindowBody>
        <ModalWindowFooter wrapperCls="input-group-btn">
          <Button buttonType={1} wrapperCls="btn primary-button" text={this.btnText} action={() => this.submit?.()} />
        </ModalWindowFooter>
      </div>
    )
  }
}
