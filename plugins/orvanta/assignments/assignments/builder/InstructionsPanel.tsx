import type { ReactNode } from 'react'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { Sheet } from '../Sheet.tsx'

const drafts = new TabDrafts<{ written: string; loaded: string }>('instructions')

/** The teacher's instructions, in an editor. */
export class InstructionsPanel extends LegacyView {
  declare assignmentId: string
  /** Stores what was written in the place of what was loaded. */
  declare store: (instructions: string, loaded: string) => Promise<unknown>
  declare instructions: string
  declare private stored: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      INSTRUCTIONS_SAVED: 'INSTRUCTIONS_SAVED',
      PROMPT: 'prompt',
    }
  }

  override init(options: object): void {
    super.init(options)
    this.stored = this.instructions
    const draft = drafts.get(this.draftKey)
    // The page was thrown away before this was saved. If somebody else has saved since, both texts are joined as ever.
    if (draft) Object.assign(this, { instructions: draft.written, stored: draft.loaded })
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(drafts.hold(this.draftKey))
  }

  change(instructions: string): void {
    this.instructions = instructions
    this.keepDraft()
  }

  isDirty(): boolean {
    return this.instructions !== this.stored
  }

  resetForm(): void {
    this.instructions = this.stored
    this.keepDraft()
  }

  async saveItemDetail(): Promise<void> {
    const { instructions } = this
    try {
      await this.store(instructions, this.stored)
    } catch (error) {
      showRefusal(error, this.lang.assignment.builder.instructionsSaveErrorMessage)
      throw error
    }
    this.stored = instructions
    this.keepDraft()
    this.trigger(this.EVENTS.INSTRUCTIONS_SAVED, { instructions })
  }

  private get draftKey(): string {
    return `${UserStore.userId()} ${this.assignmentId}`
  }

  private keepDraft(): void {
    if (this.isDirty()) drafts.set(this.draftKey, { written: this.instructions, loaded: this.stored })
    else drafts.delete(this.draftKey)
  }

  override _tplContent(): ReactNode {
    const title = this.lang.assignment.builder.instructionsTitle
    return (
      <Sheet title={title}>
        <RichTextField
          editor="assignmentInstructionsEditor"
          aria-label={title}
          rows={14}
          value={this.instructions}
          onChange={(event) => this.change(event.getData())}
          onPrompt={(panel) => this.trigger(this.EVENTS.PROMPT, { panel })}
        />
      </Sheet>
    )
  }
}
