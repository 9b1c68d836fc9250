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
  /** The name of its one button. */
  exitLabel?: string
  onExit: () => unknown
}

/** The bar over a game. */
export const ActivityPlayerHeader = memo(function ActivityPlayerHeader({
  title = '',
  exitLabel = lang.core.header.exit,
  onExit,
}: ActivityPlayerHeaderProps) {
  return (
    <div className="ap-header">
      <ElementBuilderHeader
        wrapperCls="activity-player-header learner-header"
        title={title || undefined}
        leftActions={
          <BuilderHeaderContainer position="left">
            <BuilderHeaderActionsContainer>
              <Button
                buttonType={4}
                wrapperCls="learner-header__exit"
                icon="p-icon-sign-out"
                tooltip={exitLabel}
                action={onExit}
              />
            </BuilderHeaderActionsContainer>
          </BuilderHeaderContainer>
        }
      />
    </div>
  )
})
