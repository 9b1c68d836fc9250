import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lateAnswers } from './lateAnswers.ts'
import { PollLookups } from './PollLookups.ts'

const school = new PollLookups()
let last: Promise<unknown> = Promise.resolve()

/**
 * Reads a drawing that was too long to come with its poll, for all views of the page. One follows the other, so that the
 * page stays free, and one that is no longer looked at when its turn comes is left out.
 */
export function readDrawing(responseId: string, isWanted: () => boolean): Promise<void> {
  const reading = last.then(async () => {
    if (!isWanted()) return
    // A page of the shell's own files can't reach the school.
    const asked = DesktopBridge.lessonService?.requestPollResponse(responseId)
    lateAnswers.publish(await (asked ?? school.findPollResponse(responseId)))
  })
  last = reading.catch(() => {})
  return reading
}
