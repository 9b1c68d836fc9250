/*
 * Lets the user pick what to print: the questions, the questions with answers, or the answers
 * alone. The choice lives in local state and reaches the caller only when the print button is
 * pressed.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { PrintOption } from '../page/guests.ts'

interface PrintPropertiesModalProps {
  onPrint: (option: PrintOption) => unknown
  onModalExit: () => unknown
}

export function PrintPropertiesModal({ onPrint, onModalExit }: PrintPropertiesModalProps) {
  const texts = lang.assessmentBuilder.printPropertiesModal
  const [chosen, setChosen] = useState<PrintOption>('QUESTIONS_ONLY')
  // Pairs of option and label, shown in this order; the first is also the one chosen at the start.
  const options: [PrintOption, string][] = [
    ['QUESTIONS_ONLY', texts.questionsOnly],
    ['QUESTIONS_ANSWERS', texts.questionsWithAnswers],
    ['ANSWERS_ONLY', texts.answersOnly],
  ]
  return (
    <Modal
      active
      showHeader
      showFooter
      headerText={texts.printTitle}
      cancelButtonText={texts.cancelButton}
      submitButtonText={texts.printButton}
      submitButtonAction={() => {
        // The dialog is closed before the choice is reported, so the print frame that
        // `BuilderDialogs` then shows does not start beneath it.
        onModalExit()
        onPrint(chosen)
      }}
      onClose={onModalExit}
    >
      <div role="radiogroup" aria-label={texts.printTitle}>
        {options.map(([option, label]) => (
          <Tick key={option} group="printOption" checked={option === chosen} onChange={() => setChosen(option)}>
            {label}
          </Tick>
        ))}
      </div>
    </Modal>
  )
}
