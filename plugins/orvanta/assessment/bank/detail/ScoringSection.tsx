/*
 * Lets the teacher choose how a question is scored and, when it is scored as a whole, how many
 * points it earns. Nothing is kept here: each edit goes to onEdit as a function that copies the
 * question with one field replaced. A protected question shows the same fields disabled.
 */
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isScored } from '#question-types/rules/maxPoints.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import { sharedTexts } from '../texts.ts'
import { isPerOptionType } from './editedQuestion.ts'
import { ScoringOptionDropdown } from './pickers.tsx'
import type { FormProps } from './QuestionFormBase.tsx'

const MOST_POINTS = 1000

export function ScoringSection({ item, onEdit }: FormProps) {
  // The points field needs both the SCORED code and a question that isScored accepts. With the
  // code alone, a note says that the question earns nothing.
  const codeId = item.scoringOptionCode?.id
  const isWhole = codeId === SCORING_OPTIONS.SCORED.id
  return (
    <div className="ov-bank-fields mod-pairs question-scoring">
      <Field label={sharedTexts().scoringTypeLbl}>
        {(control) => (
          <ScoringOptionDropdown
            {...control}
            showScorePerOption={isPerOptionType(item)}
            disabled={item.isProtected}
            value={codeId}
            onSelect={({ id }) => {
              // The dropdown's entry carries a display name added for the list, so the question
              // gets the constant with the same id instead.
              const scoringOptionCode = Object.values(SCORING_OPTIONS).find((code) => code.id === id)
              onEdit((question) => ({ ...question, scoringOptionCode }))
            }}
          />
        )}
      </Field>
      {isWhole && isScored(item) && (
        <Field label={sharedTexts().scoreLbl}>
          {(control) => (
            <NumberInput
              {...control}
              max={MOST_POINTS}
              disabled={item.isProtected}
              value={item.score ?? 1}
              onChange={(score) => onEdit((question) => ({ ...question, score }))}
            />
          )}
        </Field>
      )}
      {isWhole && !isScored(item) && <p className="help-block">{lang.bank.earnsNoPoints}</p>}
    </div>
  )
}
