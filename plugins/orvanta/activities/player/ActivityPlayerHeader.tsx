/*
 * Draws the bar above a game, with its title and an exit button whose click goes to onExit.
 */
import { memo } from 'react'
import { ElementBuilderHeader } from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderExit } from '#ui-kit/elements/builder-header/HeaderExit.tsx'

export interface ActivityPlayerHeaderProps {
  title?: string
  /** What the exit button is called. */
  exitLabel?: string
  onExit(): unknown
}

export const ActivityPlayerHeader = memo(function ActivityPlayerHeader({
  title = '',
  exitLabel,
  onExit,
}: ActivityPlayerHeaderProps) {
  // An empty title goes on as undefined, so a missing name and an empty one give the same header.
  return (
    <div className="ap-header">
      <ElementBuilderHeader
        wrapperCls="activity-player-header learner-header"
        title={title || undefined}
        leftActions={<HeaderExit label={exitLabel} onExit={onExit} />}
      />
    </div>
  )
})
