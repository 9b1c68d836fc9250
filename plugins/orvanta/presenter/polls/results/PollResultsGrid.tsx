/*
 * Lays out the drawings that students gave as answers, one item for each student, with the name on
 * request. Each is drawn with the styles of the poll's card. A button that hands the drawing to
 * the owner appears only if there is both a handler and a drawing.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Drawing } from '../Drawing.tsx'
import { nameOf } from '../service/countAnswers.ts'
import { latestResponses, type PollRecord, studentKeyOf } from '../service/PollRecord.ts'

interface GridProps {
  poll: PollRecord
  showNames: boolean
  /** None where no lesson is open. */
  onAddCard?: (card: NewCard) => unknown
}

/** Each student's latest drawing. */
export function PollResultsGrid({ poll, showNames, onAddCard }: GridProps) {
  // The key is the student's and not the response's, so a newer drawing takes the place of the
  // older in the same item.
  return (
    <ul className="ov-poll-results-grid">
      {latestResponses(poll.responses).map((response) => (
        <li key={studentKeyOf(response)} className="ov-card">
          <Drawing
            {...{ width: 280, height: 210, card: response.jsonAnswer, cardStyles: poll.card?.styles }}
            responseId={response.id}
          />
          {showNames && <span>{nameOf(response)}</span>}
          {onAddCard && response.jsonAnswer && (
            <Button
              icon="p-icon-plus"
              text={lang.presenter.pollresults.addToLesson}
              action={() => onAddCard(response.jsonAnswer!)}
            />
          )}
        </li>
      ))}
    </ul>
  )
}
