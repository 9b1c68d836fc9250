import { memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import {
  BuilderHeaderActionsContainer,
  BuilderHeaderContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

export interface ActivityPlayerHeaderProps {
  title?: string
  /** What the exit button is called. */
  exitLabel?: string
  onExit(): unknown
}

export const ActivityPlayerHeader = memo(function ActivityPlayerHeader({
  title = '',
  exitLabel = lang.core.header.exit,
  onExit,
}: ActivityPlayerHeaderProps) {
  const exit = (
    <BuilderHeaderContainer position="left">
      <BuilderHeaderActionsContainer>
        <Button
          buttonType={4}
          wrapperCls="learner-header__exit mod-icon"
          icon="p-icon-sign-out"
          tooltip={exitLabel}
          action={onExit}
        >
          <span className="ov-hidden-label">{exitLabel}</span>
        </Button>
      </BuilderHeaderActionsContainer>
    </BuilderHeaderContainer>
  )
  return (
    <div className="ap-header">
      <ElementBuilderHeader
        wrapperCls="activity-player-header learner-header"
        title={title || undefined}
        leftActions={exit}
      />
    </div>
  )
})
