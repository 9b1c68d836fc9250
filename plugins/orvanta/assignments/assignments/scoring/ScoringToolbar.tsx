/*
 * Draws the tools above the scoring page from what getShown reports at that moment, and turns each
 * click into an event without acting on it. It has three forms: nothing without a tracker, the
 * delivery's tools without a status, and otherwise the tools of the selected response. Once the
 * delivery is closed, the tools that would change its state are gone, while stepping between
 * students and the choice of showing scores remain.
 */
import type { ReactNode } from 'react'
import type { TrackerDetails } from '#tenant-server/contract/assignments.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { ToolbarView } from '#ui-kit/legacy/menus/ToolbarView.ts'
import { ASSIGNMENT_STATUS, STUDENT_RESPONSE_STATUS } from '../services/ASSIGNMENT_STATUS_CONSTANTS.ts'
import { ToolsBar } from '../ToolsBar.tsx'

interface Shown {
  /**
   * Left out until a node is selected, which keeps the toolbar empty.
   */
  tracker?: TrackerDetails
  /** Of the selected response; none on the assignment's details. */
  status?: string
  /**
   * False at the first response, where the button stays visible but disabled. The handlers behind
   * both steps count on that.
   */
  hasPrevious: boolean
  hasNext: boolean
}

/** The tools of the delivery as a whole, or those of one response. */
export class ScoringToolbar extends ToolbarView {
  /**
   * Handed in on construction and called at each drawing, so the toolbar keeps no copy that could
   * go stale.
   */
  declare getShown: () => Shown

  override get EVENTS() {
    return {
      ...super.EVENTS,
      SHOW_PREVIOUS: 'show_previous',
      SHOW_NEXT: 'show:next',
      REDELIVER_ASSIGNMENT: 'redeliver:assignment',
      SUBMIT_ASSIGNMENT: 'submit:assignment',
      SHOW_SCORES: 'show:scores',
      CLOSE_ASSIGNMENT: 'close:assignment',
      TOGGLE_COMMENTS: 'toggle:comments',
    }
  }

  override _tplContent(): ReactNode {
    const { EVENTS } = this
    const { tracker, status, hasPrevious, hasNext } = this.getShown()
    const texts = this.lang.assignment.scoring
    // Only the event's name goes out; the module takes the response from its own selection.
    const tool = (event: string, icon: string, text: string) => ({ icon, text, onClick: () => this.trigger(event) })
    if (!tracker) return null
    const isOpen = tracker.status !== ASSIGNMENT_STATUS.CLOSED
    // The details node has no status, so this branch is the whole delivery's.
    if (!status) {
      const comments = {
        ...tool(EVENTS.TOGGLE_COMMENTS, 'comment', this.lang.drive.details.actions.comments),
        isIconOnly: true,
      }
      return (
        <ToolsBar
          end={[
            isOpen && tool(EVENTS.CLOSE_ASSIGNMENT, 'lock', texts.closeBtnLabel),
            Boolean(tracker.categoryObjectId) && comments,
          ]}
        >
          <Tick
            checked={tracker.showScores}
            onChange={(showScores) => this.trigger(EVENTS.SHOW_SCORES, { showScores, id: tracker.id })}
          >
            {tracker.scored ? texts.showScores : texts.showFeedback}
          </Tick>
        </ToolsBar>
      )
    }
    // Spread after the tool, so these settings win over any that tool might come to set.
    const step = { isIconOnly: true, repeats: true }
    const turnInText = tracker.groupAssignment ? texts.groupTurnInBtnLabel : texts.turnInBtnLabel
    return (
      <ToolsBar
        start={[
          { ...tool(EVENTS.SHOW_PREVIOUS, 'caret-left', texts.previous), ...step, disabled: !hasPrevious },
          { ...tool(EVENTS.SHOW_NEXT, 'caret-right', texts.next), ...step, disabled: !hasNext },
        ]}
        end={[
          isOpen &&
            status === STUDENT_RESPONSE_STATUS.TURNED_IN &&
            tool(EVENTS.REDELIVER_ASSIGNMENT, 'mail-reply', texts.reDeliverBtnLabel),
          isOpen &&
            status === STUDENT_RESPONSE_STATUS.IN_PROGRESS &&
            tool(EVENTS.SUBMIT_ASSIGNMENT, 'check', turnInText),
        ]}
      />
    )
  }
}
