import { lang } from '#foundation/locale/lang.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FittedCard } from '../FittedCard.tsx'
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
  return (
    <ul className="ov-poll-results-grid">
      {latestResponses(poll.responses).map((response) => (
        <li key={studentKeyOf(response)} className="ov-card">
          <FittedCard card={response.jsonAnswer ?? {}} width={280} height={210} />
          {showNames && <span>{nameOf(response)}</span>}
          {onAddCard && (
            <Button
              icon="p-icon-plus"
              text={lang.presenter.pollresults.addToLesson}
              action={() => onAddCard(response.jsonAnswer ?? {})}
            />
          )}
        </li>
      ))}
    </ul>
  )
}
