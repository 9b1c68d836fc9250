/*
 * Picks one poll from the ids in a card's components and draws its results. The ids go to the poll
 * records, and as an observer the component renders again when the records it has read change. The
 * look is kept here, so it lasts as long as the card is mounted.
 */
import './poll-results.css'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import type { QuestionSession } from '../../session/sessionRecords.ts'
import { listPollIds } from '../card/model/buildComponents.ts'
import { usePollRecords } from '../service/PollRecords.ts'
import { PollResults, type ResultsLook } from './PollResults.tsx'

export interface PollCardResultsProps {
  card: Card
  activity?: QuestionSession | null
}

/** The latest poll of a card that is left, where there is no room for its bubbles. */
const PollCardResults = observer(function PollCardResults({ card, activity }: PollCardResultsProps) {
  const [look, setLook] = useState<ResultsLook>({ view: 'bars', showNames: false })
  const pollIds = listPollIds(card.components)
  const records = usePollRecords(pollIds, activity)
  // The last id counts as the latest. If the second of two is gone, the first is shown; until that
  // is known, the spinner stands.
  const pollId = pollIds.findLast((id) => !records.goneIds.has(id))
  const poll = records.pollDataById.get(pollId ?? '')
  const isGone = pollIds.length > 0 && !pollId
  const waiting = isGone ? <p className="help-block">{lang.pollingCard.pollGone}</p> : <LoadingSpinner />
  return (
    <div className="ov-poll-results">
      {poll ? <PollResults poll={poll} look={look} onLookChange={setLook} /> : waiting}
    </div>
  )
})

export default PollCardResults
