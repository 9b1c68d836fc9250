/*
 * Draws an exit button for the left end of a header, with an icon only, so the label is given as
 * its tooltip.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../buttons/Button.tsx'
import { BuilderHeaderActionsContainer, BuilderHeaderContainer } from './ElementBuilderHeader.tsx'

interface HeaderExitProps {
  label?: string
  onExit?: () => unknown
}

/** The way out, at the beginning of a header. */
export function HeaderExit({ label = lang.core.header.exit, onExit }: HeaderExitProps) {
  // The wrapper calls `onExit` without the click event, and does nothing when there is no handler.
  return (
    <BuilderHeaderContainer position="left">
      <BuilderHeaderActionsContainer>
        <Button
          buttonType={4}
          icon="p-icon-sign-out"
          wrapperCls="learner-header__exit mod-icon"
          tooltip={label}
          action={() => onExit?.()}
        />
      </BuilderHeaderActionsContainer>
    </BuilderHeaderContainer>
  )
}
