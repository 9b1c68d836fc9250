/*
 * Lets a learner pair rows with responses by pressing one of each. The pairs are worked out from
 * currentAnswer on each render, so the answer held by the parent is the only record of them; local
 * state holds just the pressed row and the order in which pairs were undone. Adding and removing
 * both go through `report`, which turns places back into ids and calls onAnswerChange.
 */
import './match-list.css'
import { useEffect, useRef, useState } from 'react'
import type { Question } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { rowLetter } from '../../registry/labels.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { VerdictMark } from '../../registry/learner/VerdictMark.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { OptionText } from '../../registry/QuestionText.tsx'
import { choosing, chosenIds } from '../../rules/Answer.ts'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { optionsOf } from '../../rules/options.ts'
import { responsesOf, rowsOf } from '../../rules/rows.ts'

/** A row and a response, by their places. */
interface Pair {
  /**
   * Both are places counted from 0 in the full lists of rows and responses, not in the shortened
   * columns on the screen.
   */
  row: number
  response: number
}

/** The student presses a row and then its response; the pair moves into a list below. */
export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, allowAnswer, onAnswerChange } = props
  const [rows, responses] = [rowsOf(questionData), responsesOf(questionData)]
  // Undefined means that no row is pressed. Row 0 is a valid choice, so tests must compare with
  // undefined and not check for truthiness.
  const [selected, setSelected] = useState<number>()
  // Undone pairs in the order of their removal, used only for sorting the open columns. Of four
  // open rows, if row 2 was freed first and then row 0, their last places here are 0 and 1, while
  // rows 1 and 3 give -1, so the column reads 1, 3, 2, 0. A pair freed again counts by its last
  // entry.
  const [freed, setFreed] = useState<Pair[]>([])
  const keepFocus = useKeptFocus()
  // Ids are turned into places. A part whose chosen option isn't found among its row's options is
  // left out, so it shows no pair and its row stays open. Only the first chosen id of a part
  // counts.
  const pairs = (currentAnswer.answers ?? []).flatMap((part) => {
    const row = rows.findIndex(({ id }) => id === part.activityId)
    const response = optionsOf(rows[row]).findIndex(({ id }) => id === chosenIds(part)[0])
    return response < 0 ? [] : [{ row, response }]
  })

  /** What was freed stands at the end of its column. */
  const openOf = (side: keyof Pair, all: readonly unknown[], used = pairs) =>
    [...all.keys()]
      .filter((place) => !used.some((pair) => pair[side] === place))
      .sort((a, b) => freed.findLastIndex((pair) => pair[side] === a) - freed.findLastIndex((pair) => pair[side] === b))
  // The option id is looked up in the row's own option list at the response's place, so the place
  // must mean the same response in each row. The pressed row is cleared here, since after any
  // change its place may no longer be open.
  const report = (next: Pair[]) => {
    keepFocus.afterChange()
    setSelected(undefined)
    onAnswerChange({
      answers: next.map(({ row, response }) => choosing(rows[row]!.id, optionsOf(rows[row])[response]!.id)),
    })
  }
  const handleRemove = (pair: Pair) => {
    setFreed([...freed, pair])
    // Compares by reference, which works because `pair` comes from the same render's `pairs`; a
    // rebuilt copy with equal numbers would remove nothing.
    report(pairs.filter((each) => each !== pair))
  }

  // Once no row is open, the hint and both columns go and just the pairs remain. For the response
  // column, keepsResponses passes an empty list in place of the pairs, so a response that is
  // already used stays there to be chosen again.
  const openRows = openOf('row', rows)
  const { selectChoice, selectMatch } = lang.activitylib.labels.matchList
  return (
    <AnswerArea
      of={props}
      hint={openRows.length > 0 ? (selected === undefined ? selectChoice : selectMatch) : undefined}
    >
      <div ref={keepFocus.ref} className="ov-match-list ov-stack">
        {openRows.length > 0 && (
          <div className="ov-question-columns">
            <ol className="ov-choice-answers">
              {openRows.map((row) => (
                <li key={row}>
                  <button
                    type="button"
                    className="ov-answer"
                    aria-pressed={selected === row}
                    disabled={!allowAnswer}
                    onClick={() => setSelected(selected === row ? undefined : row)}
                  >
                    <RowText row={rows[row]!} index={row} />
                  </button>
                </li>
              ))}
            </ol>
            <ol className="ov-choice-answers">
              {openOf('response', responses, questionData.keepsResponses ? [] : pairs).map((response) => (
                <li key={response}>
                  <button
                    type="button"
                    className="ov-answer"
                    disabled={!allowAnswer || selected === undefined}
                    onClick={() => report([...pairs, { row: selected!, response }])}
                  >
                    <b>{response + 1}.</b>
                    <OptionText option={responses[response]!} />
                  </button>
                </li>
              ))}
            </ol>
          </div>
        )}
        <ol className="ov-choice-answers answerSet">
          {pairs.map((pair) => (
            <li key={pair.row} className="ov-match-pair">
              <div className="ov-match-pair__side">
                <RowText row={rows[pair.row]!} index={pair.row} />
              </div>
              <span className="p-icon-arrow-right" aria-hidden="true" />
              <div className="ov-match-pair__side">
                <b>{pair.response + 1}.</b>
                <OptionText option={responses[pair.response]!} />
              </div>
              <VerdictMark status={props.partVerdicts?.[rows[pair.row]!.id]} />
              {allowAnswer && (
                <Button
                  buttonType={3}
                  icon="p-icon-trash-o"
                  tooltip={stringFormat(
                    lang.assessmentQuestionMatchList.removeMatch,
                    onOneLine(rows[pair.row]?.instructions),
                  )}
                  action={() => handleRemove(pair)}
                />
              )}
            </li>
          ))}
        </ol>
      </div>
    </AnswerArea>
  )
}

/**
 * Passes the row's instructions off as an option text, so rows and responses are drawn by the same
 * component.
 */
function RowText({ row, index }: { row: Question; index: number }) {
  return (
    <>
      <b>{rowLetter(index)}.</b>
      <OptionText option={{ id: row.id, optionText: row.instructions }} placeholder="" />
    </>
  )
}

/** The pressed button goes with each change; the keyboard goes on at the first one that is left. */
function useKeptFocus() {
  const ref = useRef<HTMLDivElement>(null)
  // A ref and not state, because setting it must not cause a render of its own.
  const isDue = useRef(false)
  // Runs after each render but acts only when a change was reported. The first button in document
  // order is an open row if one is left, otherwise the delete button of the first pair. Resetting
  // the flag keeps later renders, such as one from pressing a row, from pulling the focus away.
  useEffect(() => {
    if (isDue.current) ref.current?.querySelector('button')?.focus({ preventScroll: true })
    isDue.current = false
  })
  const afterChange = () => {
    isDue.current = true
  }
  return { ref, afterChange }
}
