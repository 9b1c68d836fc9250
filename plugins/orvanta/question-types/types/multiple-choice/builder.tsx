/*
 * Edits and prints a question with lettered options. The work lies in the shared option lists; the
 * settings here ask for at least two options that can be moved, marked correct and given
 * attachments.
 */
import { lang } from '#foundation/locale/lang.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { shownQuestion } from '../../registry/read-only/onPaper.ts'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { optionsOf } from '../../rules/options.ts'

export * from '../../registry/builder/usualParts.tsx'

export function BuilderBody(props: BuilderProps) {
  return (
    <OptionList
      of={props}
      least={2}
      isMovable
      showCorrect
      allowAttachments
      showFeedback={props.showFeedback}
      labelOf={translateOptionOrder}
      addText={lang.assessmentQuestionMultipleChoice.addOption}
    />
  )
}

/**
 * The labels come from the same function as in the editor, so an option has the same letter in
 * both. Caller flags are spread first, and the options and labels given here win over them.
 */
export function ReadOnlyBody(props: ReadOnlyProps) {
  return <ReadOnlyOptions {...props} options={optionsOf(shownQuestion(props))} labelOf={translateOptionOrder} />
}
