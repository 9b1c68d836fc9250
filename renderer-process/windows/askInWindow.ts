import type { WindowEvents } from '#common/shell/messages.ts'
import type { CaptureWindowId } from '#main-process/services/captures/captureWindows.ts'
import { host } from '../host.ts'
import { capture } from '../services/captures/capture.ts'

type AnswerEvent = 'area-capture-answer' | 'source-choice-answer'

/** The teacher has closed the window without a choice. */
export class GivenUp extends Error {}

/** Opens a capture window; gives the screen's picture on which it lies, and what its page answers. */
export async function askInWindow<Name extends AnswerEvent>(
  id: CaptureWindowId,
  answerEvent: Name,
): Promise<{ dataUrl: string; answer: WindowEvents[Name][0] }> {
  const answered = new Promise<WindowEvents[Name][0]>((resolve) => {
    host.windows.events.once(answerEvent, (...[answer]) => resolve(answer))
  })
  const dataUrl = await capture.openWindow(id)
  const answer = await answered
  host.windows.get(id)?.close()
  return { dataUrl, answer }
}
