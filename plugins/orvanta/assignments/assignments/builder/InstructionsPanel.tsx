/*
 * Lets a teacher write the instructions and hands them to the owner's `store`. The panel counts as
 * changed while `instructions` differs from `stored`, the text last known to be saved. Both go
 * into the draft that the base class keeps, so an unsaved text can be taken up again later. Saving
 * moves `stored` forward and then fires INSTRUCTIONS_SAVED.
 */
import type { ReactNode } from 'react'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { Sheet } from '../Sheet.tsx'

type Draft = Pick<InstructionsPanel, 'instructions' | 'stored'>

/** The teacher's instructions, in an editor. */
export class InstructionsPanel extends PromptablePanel {
  declare assignmentId: string
  /** Stores what was written in the place of what was loaded. */
  declare store: (instructions: string, loaded: string) => Promise<unknown>
  declare instructions: string
  declare stored: string

  override get EVENTS() {
    return { ...super.EVENTS, INSTRUCTIONS_SAVED: 'INSTRUCTIONS_SAVED' }
  }

  override init(options: object): void {
    super.init(options)
    // Has to follow the base class's init, which puts the options in place.
    this.stored = this.instructions
  }

  override isDirty(): boolean {
    return this.instructions !== this.stored
  }

  protected override get asksWhenLeft(): boolean {
    // No question is needed on leaving, as the draft keeps the unsaved text.
    return false
  }

  protected override get draftSubject(): string {
    return `instructions of ${this.assignmentId}`
  }

  protected override get draft(): Draft {
    // The text that the writing began from is kept too, as `store` needs it to tell what has
    // changed since.
    return { instructions: this.instructions, stored: this.stored }
  }

  /** If somebody else has saved since, both texts are joined as ever. */
  protected override takeDraft(draft: Draft): void {
    Object.assign(this, draft)
  }

  resetForm(): void {
    this.instructions = this.stored
  }

  async saveItemDetail(): Promise<void> {
    // Held from before the wait: what is typed during the save isn't taken for stored, and the
    // panel stays dirty.
    const { instructions } = this
    try {
      await this.store(instructions, this.stored)
    } catch (error) {
      showRefusal(error, this.lang.assignment.builder.instructionsSaveErrorMessage)
      // Thrown on, so the caller knows that nothing was saved. `stored` is unchanged, and a second
      // try sends the same pair.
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
          onChange={(event) => this.set('instructions', event.getData())}
          onPrompt={(panel) => this.prompt(panel)}
        />
      </Sheet>
    )
  }
}
