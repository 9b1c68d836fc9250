/*
 * Draws what a learner sees with nothing to work on: the waiting view with its popup, the message
 * for loading or a pause, and the farewell. The components here keep no state of their own. What
 * is shown comes from the props, and closing the popup or leaving is handed back to the caller.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { NineSquares } from '#foundation/routing/Preloader.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { CloseButton } from '#ui-kit/modals/CloseButton.tsx'
import { BackgroundRotator } from '../parts/BackgroundRotator.tsx'
import type { IdlePopup } from './LearnerScreen.ts'

interface WaitingProps {
  /** None for somebody who isn't in a session. */
  name?: string
  /**
   * Shown only inside the note that `name` brings up: without a name it is left out too.
   */
  className?: string | null
  /**
   * Its parts are independent of one another, so `timeIsUp` and `headerText` together give two
   * headings. An empty object still draws the box with its close button.
   */
  popup?: IdlePopup
  onClosePopup(): void
}

/** What a learner sees while the teacher sends nothing. */
export function Waiting({ name, className, popup, onClosePopup }: WaitingProps) {
  const { waitingTitle, waiting } = lang.learner.session
  return (
    <div className="ov-learner__waiting">
      <BackgroundRotator />
      {popup && (
        <div role="alert" className="alert alert-info ov-learner__popup">
          <div className="ov-grow">
            {popup.timeIsUp && <strong>{lang.assessmentlearner.labels.timeIsOut}</strong>}
            {popup.headerText && <strong>{popup.headerText}</strong>}
            {popup.messageText && <p>{popup.messageText}</p>}
          </div>
          <CloseButton onClose={onClosePopup} />
        </div>
      )}
      {name && (
        <div className="ov-card ov-learner__note">
          {className && <p className="ov-muted">{className}</p>}
          <h1>{stringFormat(waitingTitle, name)}</h1>
          <p>{waiting}</p>
        </div>
      )}
    </div>
  )
}

/**
 * Whatever isn't a pause reads as loading, so this belongs on the page only while one of the two
 * holds.
 */
export function LearnerOverlay({ isPaused }: { isPaused: boolean }) {
  const { paused, loading } = lang.learner.session
  return (
    // What comes with its text, only an alert is sure to tell.
    <div role={isPaused ? 'alert' : 'status'} className="ov-learner__message">
      <span className="p-icon-logo-orvanta" aria-hidden="true" />
      <h1>{isPaused ? paused : loading}</h1>
      <NineSquares />
    </div>
  )
}

/**
 * The reason is also the key of its texts: 'removed' reads `removedTitle` and `removed`. Another
 * reason would need both entries as well.
 */
export function Farewell({ reason, onLeave }: { reason: 'removed' | 'ended'; onLeave(): void }) {
  const { session } = lang.learner
  return (
    <main className="ov-learner ov-learner__message">
      <span className="p-icon-logo-orvanta" aria-hidden="true" />
      <div role="alert">
        <h1>{session[`${reason}Title`]}</h1>
        <p>{session[reason]}</p>
      </div>
      <Button buttonType={1} text={lang.core.header.exit} onClick={onLeave} />
    </main>
  )
}
