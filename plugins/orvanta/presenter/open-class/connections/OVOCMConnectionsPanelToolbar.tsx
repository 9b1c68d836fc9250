/*
 * Draws the bar with the number of connections on one side and the class's controls on the other.
 * It keeps no state: the pause button's look follows `classPaused`, and a press is only reported,
 * so the look changes when the owner passes a new value.
 */
import { memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { OVOCMToolbarAction } from '../blocks/actions.tsx'
import { OVOCMConnectionsCount, OVOCMToolbar, OVOCMToolbarSection } from '../blocks/toolbar.tsx'

export interface ConnectionsToolbarProps {
  /**
   * Handed on as it is, also when it is missing; the count element decides what to show then.
   */
  connectionsCount?: number
  classPaused?: boolean
  /**
   * Hides the join button only. Pausing and ending are offered regardless.
   */
  showJoinClassBtn?: boolean
  /** Pauses and resumes. */
  onPauseClassClick?: () => unknown
  onEndClassClick?: () => unknown
  onJoinClassClick?: () => unknown
}

/**
 * The handlers are wrapped below, so a control without one can be pressed without effect, and what
 * the action passes along does not reach them.
 */
export const OVOCMConnectionsPanelToolbar = memo(function OVOCMConnectionsPanelToolbar({
  connectionsCount,
  classPaused = false,
  showJoinClassBtn = true,
  onPauseClassClick,
  onEndClassClick,
  onJoinClassClick,
}: ConnectionsToolbarProps) {
  const { join, pause, resume } = lang.elementOpenClass.connectionsPanelToolbar
  const { end } = lang.classSession.atStake
  // The caption names what a press will do, not the present state: a paused class gets the words
  // for resuming, with the play icon.
  const toggle = classPaused ? resume : pause
  return (
    <OVOCMToolbar isSplit>
      <OVOCMToolbarSection>
        <OVOCMConnectionsCount connectionsCount={connectionsCount} />
      </OVOCMToolbarSection>
      <OVOCMToolbarSection>
        {showJoinClassBtn && (
          <OVOCMToolbarAction
            text={join}
            ariaLabel={join}
            iconCls="p-icon-sign-in"
            onActionClick={() => onJoinClassClick?.()}
          />
        )}
        <OVOCMToolbarAction
          text={toggle}
          ariaLabel={toggle}
          iconCls={classPaused ? 'p-icon-play' : 'p-icon-pause'}
          onActionClick={() => onPauseClassClick?.()}
        />
        <OVOCMToolbarAction
          text={end}
          ariaLabel={end}
          iconCls="p-icon-stop"
          onActionClick={() => onEndClassClick?.()}
        />
      </OVOCMToolbarSection>
    </OVOCMToolbar>
  )
})
