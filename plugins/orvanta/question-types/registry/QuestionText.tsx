import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { AttachedPicture } from '#assessment/views/AttachedPicture.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { isBlankOption } from '../rules/options.ts'
import { hasContent } from '../rules/plainText.ts'

/** The text and the picture of a question. It loads no editor. */
export function QuestionText({ question }: { question: Pick<Question, 'instructions' | 'metadata'> }) {
  const { instructions, metadata } = question
  return (
    <>
      {hasContent(instructions) && <SanitizedHtml isBlock wrapperCls="ov-question-text" text={instructions} />}
      {metadata?.resourceUrl && <AttachedPicture url={metadata.resourceUrl} />}
    </>
  )
}

interface OptionTextProps {
  option: QuestionOption
  /** Stands for an option that has neither text nor picture. */
  placeholder?: string
}

export function OptionText({
  option,
  placeholder = lang.assessmentAnswerOption.optionEditorPlaceholder,
}: OptionTextProps) {
  const picture = option.metadata?.resourceUrl
  return (
    <div className="ov-option-text">
      {picture && <AttachedPicture url={picture} />}
      {isBlankOption(option) ? (
        <span className="ov-muted">{placeholder}</span>
      ) : (
        <SanitizedHtml isBlock text={option.optionText} />
      )}
    </div>
  )
}

/** An option as the item of a drop-down list. */
export function OptionItem({ item }: { item: unknown }) {
  return <SanitizedHtml text={(item as QuestionOption).optionText} />
}
