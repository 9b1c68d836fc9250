import { lang } from '#foundation/locale/lang.ts'
import {
  BuilderHeaderActionsContainer,
  BuilderHeaderContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderExit } from '#ui-kit/elements/builder-header/HeaderExit.tsx'
import { CountdownTimer } from '#ui-kit/elements/CountdownTimer.tsx'

export interface LearnerAssessmentHeaderProps {
  title?: string
  /** Whose answers these are: on a shared device somebody else may still be signed in. */
  learnerName?: string
  /** Seconds left; without any there is no timer. */
  remainingTime?: number | null
  /** The timer is set anew whenever this changes, also to the seconds that it began with. */
  timerKey?: number
  paused?: boolean
  onExitDidClick?: () => unknown
  onTimeout?: () => unknown
}

export function LearnerAssessmentHeader({
  title = '',
  learnerName,
  remainingTime = null,
  timerKey,
  paused,
  onExitDidClick,
  onTimeout,
}: LearnerAssessmentHeaderProps) {
  const name = title || lang.learnerHeader.untitled
  return (
    <ElementBuilderHeader
      wrapperCls="learner-header"
      title={
        <>
          <h1 title={name}>{name}</h1>
          {learnerName && <p className="learner-header__name ov-cut">{learnerName}</p>}
        </>
      }
      leftActions={<HeaderExit onExit={onExitDidClick} />}
      rightActions={
        <BuilderHeaderContainer position="right">
          <BuilderHeaderActionsContainer>
            {remainingTime !== null && (
              <CountdownTimer
                key={timerKey}
                icon="p-icon-clock-o"
                wrapperCls="learner-header__timer"
                {...{ paused, remainingTime, onTimeout }}
              />
            )}
          </BuilderHeaderActionsContainer>
        </BuilderHeaderContainer>
      }
    />
  )
}
