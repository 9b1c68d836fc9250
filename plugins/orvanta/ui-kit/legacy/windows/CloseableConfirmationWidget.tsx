import type { ReactNode } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import { ModalWindowBody, ModalWindowFooter } from '../../modals/ModalWindow.tsx'
import { type WindowOptions, WindowView } from './WindowView.tsx'

type Text = 'primaryActionButtonTxt' | 'secondaryActionButtonTxt' | 'thirdActionButtonTxt' | 'warningMsg'

export interface CloseableConfirmationOptions extends Partial<Record<Text, string>>, WindowOptions {
  /** The first two buttons take something away for good, and look like it. */
  isFinal?: boolean
}

/** Warns with three buttons, of which only the third one closes the window. */
export class CloseableConfirmationWidget extends WindowView {
  declare primaryActionButtonTxt: string
  declare secondaryActionButtonTxt: string
  declare thirdActionButtonTxt: string
  declare warningMsg: string
  declare isFinal?: boolean

  override get EVENTS() {
    return {
      ...super.EVENTS,
      DISPOSE: 'dispose',
      PRIMARY_BUTTON_CLICKED: 'primaryButton:clicked',
      SECONDARY_BUTTON_CLICKED: 'secondaryButton:clicked',
    }
  }

  override init(options: CloseableConfirmationOptions): void {
    // An option that is left open or empty doesn't count.
    const given = Object.entries(options).filter(([, value]) => value !== undefined && value !== '')
    super.init({
      primaryActionButtonTxt: '',
      secondaryActionButtonTxt: '',
      thirdActionButtonTxt: this.lang.drive.details.actions.event.cancelBtn,
      warningMsg: '',
      wrapperCls: 'closeable-confirmation-widget',
      ...Object.fromEntries(given),
    } as WindowOptions)
  }

  show(): void {
    this.open().center()
  }

  primaryActionClick(): void {
    this.trigger(this.EVENTS.PRIMARY_BUTTON_CLICKED)
  }

  secondaryActionClick(): void {
    this.trigger(this.EVENTS.SECONDARY_BUTTON_CLICKED)
  }

  thirdActionClick(): void {
    this.closeWindow()
  }

  closeWindow(): void {
    this.close()
    this.trigger(this.EVENTS.DISPOSE)
  }

  override handleUserClose(): void {
    this.closeWindow()
  }

  override _windowContent(): ReactNode {
    const wrapperCls = this.isFinal ? 'caution' : ''
    return (
      <>
        <ModalWindowBody>
          <p>{this.warningMsg}</p>
        </ModalWindowBody>
        <ModalWindowFooter>
          <Button text={this.thirdActionButtonTxt} action={() => this.thirdActionClick()} />
          <Button
            wrapperCls={wrapperCls}
            text={this.secondaryActionButtonTxt}
            action={() => this.secondaryActionClick()}
          />
          <Button
            buttonType={1}
            wrapperCls={wrapperCls}
            text={this.primaryActionButtonTxt}
            action={() => this.primaryActionClick()}
          />
        </ModalWindowFooter>
      </>
    )
  }
}
