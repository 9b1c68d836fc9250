/*
 * Lets a learner pick one option for a statement of a matrix and sends the whole answer up on each
 * pick. The table reports a row and a column number, and handlePick turns them into an answer with
 * one part for each row. No pick is kept here, so a new one shows only once the changed answer
 * comes back in the props.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { VerdictMark } from '../../registry/learner/VerdictMark.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { chosenIds, partOf } from '../../rules/Answer.ts'
import { optionsOf } from '../../rules/options.ts'
import { rowsOf } from '../../rules/rows.ts'
import { MatrixTable } from './MatrixTable.tsx'

export default function LearnerBody(props: LearnerProps) {
  const { questionData, currentAnswer, allowAnswer, partVerdicts, onAnswerChange } = props
  const picked = currentAnswer.answers?.flatMap(chosenIds) ?? []
  const handlePick = (pickedRow: number, column: number) => {
    const answers = rowsOf(questionData).map((row, index) => {
      // The picked row gets just the new option, which drops its former pick, while the other rows
      // repeat what the current answer holds. A press in row 1 of three rows thus leaves rows 0
      // and 2 as they were.
      const ids = index === pickedRow ? [optionsOf(row)[column]!.id] : chosenIds(partOf(currentAnswer, row.id))
      const optionAnswers = ids.map((activityOptionId) => ({
        activityOptionId,
        macthingContainerAnswer: null,
        matchingContainerName: null,
      }))
      return { activityId: row.id, optionAnswers }
    })
    onAnswerChange({ activityId: questionData.id, answers })
  }
  return (
    <AnswerArea of={props} hint={lang.assessmentQuestionChoiceMatrix.matchTheChoices}>
      <MatrixTable
        question={questionData}
        className="student-response"
        renderEnd={partVerdicts && ((index) => <VerdictMark status={partVerdicts[rowsOf(questionData)[index]!.id]} />)}
        isPicked={({ id }) => picked.includes(id)}
        onPick={allowAnswer ? handlePick : undefined}
      />
    </AnswerArea>
  )
}
