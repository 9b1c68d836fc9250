import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { LearnerChannelService } from '../session/LearnerChannelService.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { describePollRefusal } from './describePollRefusal.ts'
import { listLeftPolls, PollDrafts } from './PollDrafts.ts'
import { PollOutbox } from './PollOutbox.ts'

/**
 * Sends what a page before this one couldn't get through in an earlier poll, and tells what has come too late. The poll
 * that is on the screen sends its own.
 */
export async function sendLeftAnswers(communicator: LearnerChannelService, pollOnScreen?: string): Promise<void> {
  const { userToken, userName } = LearnerSessionManager
  const outbox = new PollOutbox()
  outbox.communicator = communicator
  for (const id of listLeftPolls(userToken)) {
    if (id === pollOnScreen) continue
    const drafts = new PollDrafts({ id }, userToken)
    drafts.handInBegun()
    for (const answer of drafts.findUnsent()) {
      const { POLL } = CONSTANTS.QUESTION_SET_MODE
      const data = { ...answer, activityId: id, questionSetMode: POLL, userIdentifier: userToken, userName }
      try {
        await outbox.send({ data }, !answer.jsonAnswer)
      } catch (reason) {
        // Whoever has left the class is told when they come back.
        if (communicator.isLeft) return
        showError(describePollRefusal(reason))
        // It waits here until there is room.
        if (reason === MESSAGE_KEYS.noRoom) continue
      }
      drafts.drop(answer)
    }
  }
}
