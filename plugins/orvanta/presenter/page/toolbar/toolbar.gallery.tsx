/*
 * Shows the presenter's and the learner's toolbars in the gallery, on a sample lesson and without
 * a server. Edits go to the gallery's log. The presenter's bar also gets a stand-alone session,
 * whose methods move one observable status that the bar reads back.
 */
import { observable, runInAction } from 'mobx'
import { useState } from 'react'
import LearnerToolbar from '#classes/learner/toolbars/LearnerToolbar.tsx'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import type { Gallery, Log } from '#ui-kit/gallery/gallery.ts'
import type { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { PresenterToolbar } from './PresenterToolbar.tsx'

/**
 * The segment card at index 0 lets the gallery show ShareCard disabled; the two teacher cards
 * follow at 1 and 2.
 */
const lesson = openLesson({
  id: 'lesson',
  assessment: { id: 'questions' },
  cards: [{ id: 'part', type: 'SEGMENT' }, ...['one', 'two'].map((id) => ({ id, type: 'TEACHER' as const }))],
})

const gallery: Gallery = {
  PresenterToolbar: ({ log }) => (
    <div className="gallery-board">
      <Presenting log={log} />
    </div>
  ),
  LearnerToolbar: ({ log }) => (
    <div className="gallery-board">
      <LearnerToolbar lesson={lesson} selectedCard={lesson.cards[1]} {...editHandlers(log)} />
    </div>
  ),
}

export default gallery

function Presenting({ log }: { log: Log }) {
  // The initialiser runs once, so the session survives renders; a new one each time would forget a
  // started poll.
  const [manager] = useState(() => sampleSession(log))
  const [place, setPlace] = useState(1)
  const [isSent, setIsSent] = useState(false)
  return (
    <PresenterToolbar
      {...editHandlers(log)}
      lesson={lesson}
      selectedCard={lesson.cards[place]}
      presenterSessionManager={manager}
      sharingCardToStudent={isSent}
      sharingCardSuccess={isSent}
      onNavigate={(direction) => {
        // Needs no bounds: the buttons are disabled at both ends, which keeps the place within 0
        // to 2.
        setPlace(place + (direction === 'next' ? 1 : -1))
        setIsSent(false)
      }}
      onToolDidClick={({ toolName }) => setIsSent(toolName === 'ShareCard')}
    />
  )
}

function editHandlers(log: Log) {
  // Takes the handler's name first and the event later, so each log entry says which handler was
  // called.
  const tell =
    (name: string) =>
    ({ type, data }: EditEvent) =>
      log(name)(type, data)
  return { onCardEvent: tell('onCardEvent'), onComponentEvent: tell('onComponentEvent') }
}

/** A class that takes whatever is started. */
function sampleSession(log: Log): PresenterSessionManager {
  const status = observable.box('')
  // Builds a method that sets the status when called, so startPoll turns '' into "STARTED" and
  // stopActivity turns it back.
  const turnTo = (next: string) => async () => runInAction(() => status.set(next))
  return {
    state: { sessionCode: 'MATH5' },
    // A getter, so each read asks the status anew; a plain field would stay false.
    get activityInProgress() {
      return status.get() !== ''
    },
    hasConnectedStudents: () => true,
    isActivityPaused: () => status.get() === 'PAUSED',
    startPoll: turnTo('STARTED'),
    startAssessment: turnTo('STARTED'),
    pauseActivity: turnTo('PAUSED'),
    resumeActivity: turnTo('STARTED'),
    stopActivity: turnTo(''),
    showNames: log('showNames'),
    hideNames: log('hideNames'),
  } as Partial<PresenterSessionManager> as PresenterSessionManager
}
