import { autorun } from 'mobx'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { LegacyView } from '../core/LegacyView.tsx'
import { ConfirmWindow, type OpenConfirmWindow } from './ConfirmWindow.tsx'

/** The lists and menus of the kit's controls, which float over the page outside of the panel that they belong to. */
const CONTROL_POPUPS = `.${CHOICE_LIST}, .ov-popover-menu, .react-aria-Popover`

const drafts = new TabDrafts<unknown>('panel')

/** A panel that closes itself, asks before changes are lost, also when the page is left, and lets its host show further panels on top. */
export class PromptablePanel extends LegacyView {
  declare confirmationTitle?: string
  declare confirmationMsg?: string
  declare confirmationYesText?: string
  declare confirmationNoText?: string
  /** Whether the panels that this one prompts stand in the middle of the page. */
  declare showInCenter?: boolean
  declare confirmationWindow?: OpenConfirmWindow
  declare private asking?: Promise<boolean>

  constructor(options: object = {}) {
    super(options)
    this.goOn()
  }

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

  /** False for a panel whose page asks for it. */
  protected get asksWhenLeft(): boolean {
    return true
  }

  /** What the panel is about. With it, what is unsaved outlasts the page, as tablets throw pages away in the background. */
  protected get draftSubject(): string | undefined {
    return undefined
  }

  /** What is unsaved, as plain data. */
  protected get draft(): unknown {
    return undefined
  }

  /** Goes on with the `draft` of a page that was thrown away. */
  protected takeDraft(_draft: unknown): void {}

  override afterRender(): void {
    super.afterRender()
    if (this.asksWhenLeft) this.untilDestroyed(guardLeaving(this.proxy(this.isDirty), this.proxy(this.mayClose)))
    const { keep, end } = drafts.forForm()
    const keepDraft = () => {
      const { draftKey } = this
      if (draftKey && this.isDirty()) return keep(draftKey, this.draft)
      // It may have begun under the key of something new.
      end()
      if (draftKey) drafts.delete(draftKey)
    }
    this.untilDestroyed(autorun(keepDraft))
    this.untilDestroyed(end)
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
    void this.mayClose().then((isGivenUp) => isGivenUp && this.close())
  }

  /** True when nothing is unsaved, or the user has given it up. */
  async mayClose(): Promise<boolean> {
    if (!this.isDirty()) return true
    this.asking ??= this.askToGiveUp()
    return this.asking
  }

  prompt(panel: LegacyView): void {
    this.trigger(this.EVENTS.PROMPT, { panel, center: this.showInCenter })
  }

  /** Tells the host that the panel is done; the host destroys it. */
  close(): void {
    this.trigger(this.EVENTS.DISPOSE)
  }

  override destroy(): void {
    this.confirmationWindow?.close()
    super.destroy()
  }

  /** For a panel that learns only later what it is about. */
  protected goOn(): void {
    const draft = this.draftKey && drafts.get(this.draftKey)
    if (draft) this.takeDraft(draft)
  }

  private get draftKey(): string | undefined {
    const { draftSubject } = this
    return draftSubject && `${PageUser.id} ${draftSubject}`
  }

  private async askToGiveUp(): Promise<boolean> {
    const { title, message, yesBtn, noBtn } = this.lang.core.confirmation
    let isGivenUp = false
    this.confirmationWindow = ConfirmWindow.show({
      title: this.confirmationTitle || title,
      msg: this.confirmationMsg || message,
      yesText: this.confirmationYesText || yesBtn,
      noText: this.confirmationNoText || noBtn,
      isFinal: true,
      defaultAction: 'no',
      yes: () => (isGivenUp = true),
    })
    await this.confirmationWindow.closed
    // However it was closed, the panel can ask again.
    Object.assign(this, { confirmationWindow: undefined, asking: undefined })
    return isGivenUp
  }
}
