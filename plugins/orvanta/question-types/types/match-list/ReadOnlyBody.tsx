/*
 * Prints a matching question from the question that shownQuestion returns. The usual form has two
 * columns, lettered rows and numbered responses, with the number of the match beside each row when
 * keys are shown. The form for the key alone drops the second column and writes the matching
 * response out in its row instead.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { rowLetter } from '../../registry/labels.ts'
import type { ReadOnlyProps } from '../../registry/parts.ts'
import { OptionText } from '../../registry/QuestionText.tsx'
import { shownQuestion } from '../../registry/read-only/onPaper.ts'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { matchOf, responsesOf, rowsOf } from '../../rules/rows.ts'

/** The rows beside the responses; for the key alone, each row beside its own. */
export function ReadOnlyBody(props: ReadOnlyProps) {
  const { showAnswerKeys, showAnswerable, hideNonAnswerKeys } = props
  const { enterOption, enterChoice } = lang.assessmentQuestionMatchList.matchListBuilder
  const question = shownQuestion(props)
  const responses = responsesOf(question)
  // Takes both flags: hideNonAnswerKeys without showAnswerKeys still prints the two columns.
  const isKeyOnly = showAnswerKeys && hideNonAnswerKeys
  return (
    <div className={clsx(!isKeyOnly && 'ov-question-columns')}>
      <ol className="ov-read-only-options">
        {rowsOf(question).map((row, index) => {
          // Stays undefined when keys are off or no response stands at the matched place. The box
          // beside the row is then left empty, which is what showAnswerable needs for an answer
          // written by hand. Otherwise the place is printed counted from 1, so a match at place 2
          // reads 3.
          const match = showAnswerKeys ? responses[matchOf(row)] : undefined
          return (
            <li key={row.id} className="ov-assessment-answer-option readonly">
              <b>{rowLetter(index)}.</b>
              <OptionText option={{ id: row.id, optionText: row.instructions }} placeholder={enterOption} />
              {(showAnswerKeys || showAnswerable) && (
                <span className={clsx('ov-match-key', match && 'mod-correct')}>{match && matchOf(row) + 1}</span>
              )}
              {isKeyOnly && match && <OptionText option={match} placeholder={enterChoice} />}
            </li>
          )
        })}
      </ol>
      {!isKeyOnly && (
        <ReadOnlyOptions options={responses} labelOf={(index) => `${index + 1}.`} placeholder={enterChoice} />
      )}
    </div>
  )
}
