/*
 * Draws a warning with up to three buttons inside a `WindowView`, which does the opening and
 * closing. The options become fields in `init`; the toggles and text setters change these later
 * through `set`, and the content is drawn from them. A pressed button triggers an event for the
 * owner. Closing through the third button, the cross or Escape runs through `closeWindow`, which
 * also announces `DISPOSE`.
 */
import type { ReactNode } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import { ModalWindowBody, ModalWindowFooter } from '../../modals/ModalWindow.tsx'
import { type WindowOptions, WindowView } from './WindowView.tsx'

/**
 * These names serve both as options and as the fields that `toggleBtn` and `setButtonTxt` may
 * write, so a mistyped field doesn't compile.
 */
type Flag = 'showPrimaryBtn' | 'showSecondaryBtn' | 'showThirdBtn'
type Text = 'primaryActionButtonTxt' | 'secondaryActionButtonTxt' | 'thirdActionButtonTxt' | 'warningMsg' | 'title'

export interface CloseableConfirmationOptions
  extends Partial<Record<Flag, boolean>>,
    Partial<Record<Text, string>>,
    Omit<WindowOptions, 'title'> {
  /**
   * True by default. With false the third button only reports its press, and the window stays.
   */
  closeOnThirdButtonClick?: boolean
  /** The first two buttons take something away for good, and look like it. */
  isFinal?: boolean
}

/** Warns with up to three buttons, which can change while the window is open. Only the third one closes it. */
export class CloseableConfirmationWidget extends WindowView {
  /**
   * `declare` gives a type without creating a field. A real field could be reset to undefined
   * after the parent's constructor, wiping out a value already set there.
   */
  declare showPrimaryBtn: boolean
  declare showSecondaryBtn: boolean
  declare showThirdBtn: boolean
  declare primaryActionButtonTxt: string
  declare secondaryActionButtonTxt: string
  declare thirdActionButtonTxt: string
  declare warningMsg: string
  declare closeOnThirdButtonClick: boolean
  declare isFinal?: boolean

  override get EVENTS() {
    return {
      ...super.EVENTS,
      DISPOSE: 'dispose',
      PRIMARY_BUTTON_CLICKED: 'primaryButton:clicked',
      SECONDARY_BUTTON_CLICKED: 'secondaryButton:clicked',
      THIRD_BUTTON_CLICKED: 'thirdButton:clicked',
    }
  }

  override init(options: CloseableConfirmationOptions): void {
    // An option that is left open or empty doesn't count.
    const given = Object.entries(options).filter(([, value]) => value !== undefined && value !== '')
    // Everything goes into one call because the parent renders at the end of its `init`. The given
    // options come last and win: `showThirdBtn: false` passes the filter and hides the button,
    // while an empty `thirdActionButtonTxt` is filtered out and leaves the Cancel label.
    super.init({
      showPrimaryBtn: true,
      showSecondaryBtn: true,
      showThirdBtn: true,
      primaryActionButtonTxt: '',
      secondaryActionButtonTxt: '',
      thirdActionButtonTxt: this.lang.drive.details.actions.event.cancelBtn,
      warningMsg: '',
      closeOnThirdButtonClick: true,
      wrapperCls: 'closeable-confirmation-widget',
      ...Object.fromEntries(given),
    } as WindowOptions)
  }

  show(): void {
    this.open().center()
  }

  /**
   * Takes the whole state by position and sets only what differs. Unlike in `init`, an empty text
   * counts here: an empty `thirdText` clears the label instead of bringing back Cancel.
   */
  reLoadOptions(
    showPrimary: boolean,
    showSecondary: boolean,
    showThird: boolean,
    primaryText: string,
    secondaryText: string,
    thirdText: string,
    warning: string,
    title: string,
  ): void {
    if (showPrimary !== this.showPrimaryBtn) this.togglePrimaryBtn(showPrimary)
    if (showSecondary !== this.showSecondaryBtn) this.toggleSecondaryBtn(showSecondary)
    if (showThird !== this.showThirdBtn) this.toggleThirdBtn(showThird)
    if (primaryText !== this.primaryActionButtonTxt) this.setPrimaryBtnTxt(primaryText)
    if (secondaryText !== this.secondaryActionButtonTxt) this.setSecondaryBtnTxt(secondaryText)
    if (thirdText !== this.thirdActionButtonTxt) this.setThirdBtnTxt(thirdText)
    if (warning !== this.warningMsg) this.setWarningMsg(warning)
    if (title !== this.title) this.setTitle(title)
  }

  toggleBtn(field: Flag, isShown: boolean): void {
    this.set(field, isShown)
  }

  togglePrimaryBtn(isShown: boolean): void {
    this.toggleBtn('showPrimaryBtn', isShown)
  }

  toggleSecondaryBtn(isShown: boolean): void {
    this.toggleBtn('showSecondaryBtn', isShown)
  }

  toggleThirdBtn(isShown: boolean): void {
    this.toggleBtn('showThirdBtn', isShown)
  }

  /**
   * A missing text becomes an empty string, so the field stays a string.
   */
  setButtonTxt(field: Text, text?: string): void {
    this.set(field, text || '')
  }

  setPrimaryBtnTxt(text?: string): void {
    this.setButtonTxt('primaryActionButtonTxt', text)
  }

  setSecondaryBtnTxt(text?: string): void {
    this.setButtonTxt('secondaryActionButtonTxt', text)
  }

  setThirdBtnTxt(text?: string): void {
    this.setButtonTxt('thirdActionButtonTxt', text)
  }

  setWarningMsg(text?: string): void {
    this.setButtonTxt('warningMsg', text)
  }

  /**
   * Changes the inherited title, which `WindowView` draws above the content.
   */
  setTitle(text?: string): void {
    this.setButtonTxt('title', text)
  }

  showAllButtons(): void {
    this.togglePrimaryBtn(true)
    this.toggleSecondaryBtn(true)
    this.toggleThirdBtn(true)
  }

  primaryActionClick(): void {
    this.trigger(this.EVENTS.PRIMARY_BUTTON_CLICKED)
  }

  secondaryActionClick(): void {
    this.trigger(this.EVENTS.SECONDARY_BUTTON_CLICKED)
  }

  thirdActionClick(): void {
    // The press is announced before the window closes, so for an open window the order is this
    // event, `onClose`, then `DISPOSE`.
    this.trigger(this.EVENTS.THIRD_BUTTON_CLICKED)
    if (this.closeOnThirdButtonClick) this.closeWindow()
  }

  /**
   * `DISPOSE` goes out even if the window was already closed, because `close` then merely returns
   * early. Calling `close` directly closes the window without `DISPOSE`, so an owner that waits
   * for the event needs this method.
   */
  closeWindow(): void {
    this.close()
    this.trigger(this.EVENTS.DISPOSE)
  }

  /**
   * The inherited version only calls `close`, and the owner would get no `DISPOSE` after the cross
   * or Escape.
   */
  override handleUserClose(): void {
    this.closeWindow()
  }

  override _windowContent(): ReactNode {
    // Goes to the first two buttons only; the third keeps its plain look. The buttons are drawn in
    // reverse, so the primary one stands last.
    const wrapperCls = this.isFinal ? 'caution' : ''
    return (
      <>
        <ModalWindowBody>
          <p>{this.warningMsg}</p>
        </ModalWindowBody>
        <ModalWindowFooter>
          {this.showThirdBtn && <Button text={this.thirdActionButtonTxt} action={() => this.thirdActionClick()} />}
          {this.showSecondaryBtn && (
            <Button
              wrapperCls={wrapperCls}
              text={this.secondaryActionButtonTxt}
              action={() => this.secondaryActionClick()}
            />
          )}
          {this.showPrimaryBtn && (
            <Button
              buttonType={1}
              wrapperCls={wrapperCls}
              text={this.primaryActionButtonTxt}
              action={() => this.primaryActionClick()}
            />
          )}
        </ModalWindowFooter>
      </>
    )
  }
}
