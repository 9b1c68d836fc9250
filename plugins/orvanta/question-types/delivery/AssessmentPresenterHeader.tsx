/*
 * Draws the bar above the assessment page, with the exit on the left and the class's session on
 * the right. It holds no state: counts and flags come in as props, and clicks go back through the
 * two callbacks. In the shell the whole right side is left out.
 */
import { lang } from '#foundation/locale/lang.ts'
import { HelpButton } from '#frame/help/HelpButton.tsx'
import { SessionButtonWithModal } from '#presenter/open-class/SessionButtonWithModal.tsx'
import {
  BuilderHeaderActionsContainer,
  BuilderHeaderContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderExit } from '#ui-kit/elements/builder-header/HeaderExit.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

interface HeaderProps {
  title?: string
  /**
   * True unless told otherwise, so the count of missing responses stays hidden until a delivery is
   * known to run. The page passes true before the start as well.
   */
  isEnded?: boolean
  isLocalApp?: boolean
  /**
   * Shown after its label even at 0; pressing it calls `onShowResultsViewer`, which the page uses
   * to open or close the results.
   */
  unrespondedUsers?: number
  onExit: () => unknown
  onShowResultsViewer: () => unknown
}

export function AssessmentPresenterHeader({
  title = '',
  isEnded = true,
  isLocalApp = false,
  unrespondedUsers = 0,
  onExit,
  onShowResultsViewer,
}: HeaderProps) {
  return (
    <ElementBuilderHeader
      wrapperCls="assessment-presenter-header learner-header"
      title={title || undefined}
      leftActions={<HeaderExit onExit={onExit} />}
      rightActions={
        !isLocalApp && (
          <BuilderHeaderContainer>
            <BuilderHeaderActionsContainer>
              {!isEnded && (
                <Button
                  icon="p-icon-person"
                  text={`${lang.assessmentPresenter.responsesRemaining} ${unrespondedUsers}`}
                  action={() => onShowResultsViewer()}
                />
              )}
              <SessionButtonWithModal
                showMeta={false}
                dimensionBase={35}
                hideChangeClassButton
                hideConnectionsRightCol
              />
              <HelpButton alignDropdownLeft helpKeyword="assessment-presenter" />
            </BuilderHeaderActionsContainer>
          </BuilderHeaderContainer>
        )
      }
    />
  )
}
