import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { NewCard } from '../model/Lesson.ts'

/** The desktop shell's class session lives in another window, whose lesson has no place for the card. */
const NO_PLACE = -1

/** Asks on from a poll card of the shell's whiteboard. A refusal rejects with a text. */
export async function startPollInShell(request: object, card?: NewCard): Promise<void> {
  try {
    await DesktopBridge.startPollFromWhiteboard?.(request, card, NO_PLACE)
  } catch (refusal) {
    throw Object(refusal).message || lang.lesson.error.pollNotStarted
  }
}
