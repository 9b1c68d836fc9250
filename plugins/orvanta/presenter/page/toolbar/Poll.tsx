// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { type ReactNode, Suspense } from 'react'
import { DropdownToolItem } from '#builder/bar/base/DropdownToolItem.tsx'
import type { ToolButtonProps } from '#builder/bar/base/ToolItem.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { pollViews } from '../../pollViews.ts'
import type { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import { hasClass, type PresenterToolProps } from './presenterTools.tsx'

/** Starts a poll or the lesson's question set, and controls what runs. The manager adds a poll's card. */
export class Poll extends DropdownToolItem<PresenterToolProps, { activityStarting?: boolean }> {
  static override toolName = 'Poll'
  /**
   * A poll needs a class, so the tool is absent on a whiteboard, in the local app and in a
   * preview.
   */
  static override shouldDisplay = hasClass
  /**
   * A static defaultProps hides the inherited one, so the base's values are spread in first and
   * those below win.
   */
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-poll',
    tooltip: lang.presenter.toolbar.pollTooltip,
    dropdownWrapperCls: 'poll-options-dropdown',
    disposedOnSelect: false,
  }

  override getButtonProps(): ToolButtonProps {
    const { disabled, presenterSessionManager: manager } = this.props
    // Without a manager the optional call gives undefined, which disables the button just as a
    // class with no connected student does.
    return { disabled: disabled || this.state.activityStarting || !manager?.hasConnectedStudents() }
  }

  /**
   * Both ways of starting go through start, so they share the busy flag and the handling of
   * failures. The Suspense has no fallback: while the panel is loading its place stays empty, and
   * the button for the question set can already be used.
   */
  override renderDropdownContent(): ReactNode {
    const { lesson, selectedCard } = this.props
    const { QuickPollPanel } = pollViews
    const assessmentId = lesson?.assessment?.id
    return (
      <div className="poll-options-container">
        <Suspense>
          <QuickPollPanel
            firstCount={2}
            onStartPoll={(request) => this.start((manager) => manager.startPoll(request, selectedCard))}
          />
        </Suspense>
        {assessmentId && (
          <Button
            icon="p-icon-play-circle"
            text={lang.lessonPresenter.lessonConnectionPanel.startAssessment}
            onClick={() => this.start((manager) => manager.startAssessment(selectedCard, assessmentId))}
          />
        )}
      </div>
    )
  }

  /**
   * While an activity runs, pause or resume and stop take the place of the dropdown button. The
   * tick for names stays in both states, and it shows the store's value rather than state of its
   * own.
   */
  override renderItem(buttonProps: ToolButtonProps): ReactNode {
    const { visible, presenterSessionManager: manager } = this.props
    if (!visible) return null
    return (
      <>
        {manager?.activityInProgress ? this.renderControls(manager) : super.renderItem(buttonProps)}
        <Tick
          name="showNames"
          checked={LessonSessionStore.showNames}
          onChange={(isOn) => (isOn ? manager?.showNames() : manager?.hideNames())}
        >
          {lang.presenter.toolbar.names}
        </Tick>
      </>
    )
  }

  private renderControls(manager: PresenterSessionManager): ReactNode {
    const { resumeTooltip, pauseTooltip, stopTooltip } = lang.presenter.poll
    const isPaused = manager.isActivityPaused()
    // Takes the work as a function, so nothing is sent until the click and each method is called
    // on the manager itself.
    const control = (title: string, look: string, work: () => Promise<unknown>) =>
      this.renderButton({
        title,
        className: `toolbar-button button-action tool-item ${look}`,
        // A refused request is shown to the teacher here; without the catch it would end as an
        // unhandled rejection.
        onClick: () => work().catch(showSessionFailure),
      })
    return (
      <div
        className={clsx('toolbar-button-group sub-group tool-poll-subgroup', isPaused ? 'poll-paused' : 'poll-started')}
      >
        {isPaused
          ? control(resumeTooltip, 'tool-resume-poll p-icon-play', () => manager.resumeActivity())
          : control(pauseTooltip, 'tool-pause-poll p-icon-pause', () => manager.pauseActivity())}
        {control(stopTooltip, 'tool-stop-poll p-icon-stop', () => manager.stopActivity())}
      </div>
    )
  }

  /**
   * Runs one request at a time from the teacher's view: the flag it sets disables the button
   * through getButtonProps until the request has settled. Without a manager it returns first,
   * leaving the dropdown as it is.
   */
  private async start(work: (manager: PresenterSessionManager) => Promise<unknown>): Promise<void> {
    const manager = this.props.presenterSessionManager
    if (!manager) return
    this.setState({ activityStarting: true, showDropdown: false })
    // The catch comes before the next step, so a failed start also clears the flag and the teacher
    // can try again.
    await work(manager).catch(showSessionFailure)
    this.setState({ activityStarting: false })
  }
}
