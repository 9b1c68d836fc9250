/*
 * Gives the answer panels their question and a way to ask for a flyout: `load` only stores the
 * question, and `prompt` raises an event that carries the panel to open.
 */
import type { ReactNode } from 'react'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { Question } from '../../model/Question.ts'

/** The base of the older panels for a type's answers. */
export class LegacyQuestionPanel extends LegacyView {
  declare itemProps?: Question

  override get EVENTS() {
    return { ...super.EVENTS, PROMPT: 'prompted' }
  }

  override load(question: Question): void {
    this.itemProps = question
  }

  prompt(panel?: LegacyView): void {
    // A call without a panel raises nothing.
    if (panel) this.trigger(this.EVENTS.PROMPT, { panel })
  }
}

export class WordSeedAnswerPanel extends LegacyQuestionPanel {
  override _tplContent(): ReactNode {
    return <p className="ov-muted">{this.lang.bank.wordSeedHint}</p>
  }
}
