import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'

/** A panel whose form is sent to the school. It stays open, with what was typed, until that has worked. */
export class FormPanel extends PromptablePanel {
  declare isBusy?: boolean
  /** Faults are shown once the user has tried to send. */
  declare wasSubmitted?: boolean

  /** What the panel's frame needs. */
  get frame() {
    const onSubmit = this.proxy(this._onPrimaryActionClick)
    return { isBusy: this.isBusy, focusesField: true, onSubmit, onCancel: this.proxy(this.cancelItemClick) }
  }

  protected async submit(
    send: () => Promise<unknown>,
    onFailure: string | ((failure: unknown) => unknown),
  ): Promise<void> {
    if (this.isBusy) return
    this.isBusy = true
    try {
      await send()
    } catch (failure) {
      if (typeof onFailure === 'string') showRefusal(failure, onFailure)
      else await onFailure(failure)
    } finally {
      this.isBusy = false
    }
  }
}
