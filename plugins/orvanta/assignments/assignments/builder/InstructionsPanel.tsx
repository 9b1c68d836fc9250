import type { ReactNode } from 'react'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { Sheet } from '../Sheet.tsx'

/** The teacher's instructions, in an editor. */
export class InstructionsPanel extends LegacyView {
  /** Stores what was written in the place of what was loaded. */
  declare store: (instructions: string, loaded: string) => Promise<unknown>
  declare instructions: string
  declare private stored: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      FORM_CHANGED: 'INSTRUCTIONS_CHANGED',
      INSTRUCTIONS_SAVED: 'INSTRUCTIONS_SAVED',
      PROMPT: 'prompt',
    }
  }

  override init(options: object): void {
    super.init(options)
    this.stored = this.instructions
  }

  isDirty(): boolean {
    return this.instructions !== this.stored
  }

  resetForm(): void {
    this.instructions = this.stored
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
    this.trigger(this.EVENTS.INSTRUCTIONS_SAVED, { instructions })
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
          onChange={(event) => {
            this.instructions = event.getData()
            this.trigger(this.EVENTS.FORM_CHANGED, { instructions: this.instructions })
          }}
          onPrompt={(panel) => this.trigger(this.EVENTS.PROMPT, { panel })}
        />
      </Sheet>
    )
  }
}
