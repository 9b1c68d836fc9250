import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { LegacyView } from '../core/LegacyView.tsx'
import { ConfirmWindow, type OpenConfirmWindow } from './ConfirmWindow.tsx'

/** The lists and menus of the kit's controls, which float over the page outside of the panel that they belong to. */
const CONTROL_POPUPS = `.${CHOICE_LIST}, .ov-popover-menu, .react-aria-Popover`

/** A panel that closes itself, asks before changes are lost, and lets its host show further panels on top. */
export class PromptablePanel extends LegacyView {
  declare confirmationTitle?: string
  declare confirmationMsg?: string
  declare confirmationYesText?: string
  declare confirmationNoText?: string
  /** Whether the panels that this one prompts stand in the middle of the page. */
  declare showInCenter?: boolean
  declare confirmationWindow?: OpenConfirmWindow

  override get EVENTS() {
    return { ...super.EVENTS, DISPOSE: 'dispose', PROMPT: 'prompt' }
  }

  /** Selector of areas whose clicks count as clicks inside the panel. */
  get allowContainers(): string {
    return CONTROL_POPUPS
  }

  isDirty(): boolean {
    return true
  }

  /** A click outside the panel; true when the panel stays because it asks. */
  onBlur(): boolean {
    const isAsking = this.isDirty()
    if (isAsking) this.confirmCancel()
    else this.close()
    return isAsking
  }

  cancelItemClick(): void {
    if (this.isDirty()) this.confirmCancel()
    else this.close()
  }

  _onPrimaryActionClick(): void {
    this.close()
  }

  confirmCancel(): void {
    if (this.confirmationWindow) return
    const { title, message, yesBtn, noBtn } = this.lang.core.confirmation
    const confirmation = ConfirmWindow.show({
      title: this.confirmationTitle || title,
      msg: this.confirmationMsg || message,
      yesText: this.confirmationYesText || yesBtn,
      noText: this.confirmationNoText || noBtn,
      yes: () => this._onConfirmYes(),
      no: () => this._onConfirmNo(),
    })
    this.confirmationWindow = confirmation
    // However it was closed, the panel can ask again.
    void confirmation.closed.then(() => {
      if (this.confirmationWindow === confirmation) this.confirmationWindow = undefined
    })
  }

  _onConfirmYes(): void {
    this.close()
  }

  _onConfirmNo(): void {
    this.confirmationWindow = undefined
  }

  prompt(panel: LegacyView): void {
    this.trigger(this.EVENTS.PROMPT, { panel, center: this.showInCenter })
  }

  /** Tells the host that the panel is done; the host destroys it. */
  close(): void {
    this.trigger(this.EVENTS.DISPOSE)
    this.confirmationWindow = undefined
  }

  override destroy(): void {
    this.confirmationWindow?.close()
    super.destroy()
  }
}
