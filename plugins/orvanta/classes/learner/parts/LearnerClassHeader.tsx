/*
 * Draws the bar at the top of a learner's class or assessment: the exit button and the learner's
 * name, with a countdown and a notes button where they apply. It keeps no state, and clicks and
 * the timeout go to the callbacks in the props. Each child carries a `layoutRole` for the header
 * around it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { FileTitle } from '#ui-kit/elements/builder-header/FileTitle.tsx'
import { CountdownTimer } from '#ui-kit/elements/CountdownTimer.tsx'
import { ExitButton } from '#ui-kit/header/ExitButton.tsx'
import { SecondaryHeader } from '#ui-kit/header/SecondaryHeader.tsx'
import { LearnerHeaderButton } from './LearnerButton.tsx'

const { TITLE, PRIMARY, SECONDARY } = SecondaryHeader.LAYOUT

export interface LearnerClassHeaderProps {
  studentName?: string
  isAssessment?: boolean
  /**
   * Changes only the text of the exit button.
   */
  didComeFromAssignment?: boolean
  hasOffCanvasPrimary?: boolean
  /**
   * Not enough by itself: during an assessment the notes button stays away even if this is true.
   */
  notebookVisible?: boolean
  paused?: boolean
  /** Seconds left; without any there is no countdown. */
  remainingTime?: number | null
  /** Read by the page around it. */
  layoutRole?: string
  onAssessmentTimeout?: () => unknown
  /**
   * May return a promise, which is waited for. The exit handler then rejects with the result,
   * whatever it is, so `ExitButton` never sees it succeed.
   */
  onExitDidClick?: () => unknown
  onNavIconDidClick?: (show: boolean) => unknown
  onNotesDidClick?: () => unknown
}

export function LearnerClassHeader(props: LearnerClassHeaderProps) {
  // The default turns a missing time into null, so both mean no countdown. A time of 0 still draws
  // one.
  const { studentName, isAssessment, didComeFromAssignment, notebookVisible, paused, remainingTime = null } = props
  // The page alone decides where to go.
  const handleExit = async () => Promise.reject(await props.onExitDidClick?.())
  const exitText = didComeFromAssignment ? lang.activity.builder.activityTypeWindow.closeLbl : lang.core.header.exit
  return (
    <SecondaryHeader hasOffCanvasPrimary={props.hasOffCanvasPrimary} onNavIconDidClick={props.onNavIconDidClick}>
      <ExitButton layoutRole={SECONDARY} text={exitText} onClick={handleExit} />
      <FileTitle layoutRole={TITLE} text={studentName} />
      {remainingTime !== null && (
        <LearnerCountdown
          layoutRole={SECONDARY}
          wrapperCls="timer"
          paused={paused}
          remainingTime={remainingTime}
          onTimeout={props.onAssessmentTimeout}
        />
      )}
      {notebookVisible && !isAssessment && (
        <LearnerHeaderButton
          layoutRole={PRIMARY}
          buttonCls="edit notes p-icon-pencil mod-icon"
          tooltip={lang.assessmentlearner.buttons.notes}
          onClick={props.onNotesDidClick}
        />
      )}
    </SecondaryHeader>
  )
}

/**
 * The very same component under a wider type, so that `layoutRole` can be set on it. Nothing wraps
 * it, and the role arrives there as one more prop.
 */
export const LearnerCountdown: React.ComponentType<
  React.ComponentProps<typeof CountdownTimer> & { layoutRole?: string }
> = CountdownTimer
