import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { tabLearner } from '#foundation/users/tabLearner.ts'
import { dropOldWork } from '#foundation/utils/dropOldWork.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** Followed by the student's assessment token, it names what that student is writing there. */
export const DRAFTS_KEY = 'assessment-drafts/'
/** By then whoever has begun something at a shared device has been back there. */
const LONGEST = 30 * 24 * 60 * 60_000
/** Far more than the classes of a day leave. To ask for them takes two seconds. */
const MOST = 50

/**
 * Hands in what a student had begun when an assessment ended and its page was gone. What others have left at a shared
 * device waits for them, but not for ever: it fills the device, and whoever joins a class asks for all of it first.
 */
export async function handInLeftDrafts(): Promise<void> {
  try {
    const keys = Object.keys(localStorage).filter((key) => key.startsWith(DRAFTS_KEY))
    if (keys.length === 0) return
    const userToken = tabLearner.read()[CONSTANTS.STORAGE.USER_TOKEN]
    const player = await import('#question-types/player/handInLeftDrafts.ts')
    const ofOthers = new Set<string>()
    await player.handInLeftDrafts(
      keys.map((key) => key.slice(DRAFTS_KEY.length)),
      { userToken, onStranger: (token) => ofOthers.add(DRAFTS_KEY + token) },
    )
    dropOldWork(DRAFTS_KEY, { longest: LONGEST, most: MOST, isMeant: (key) => ofOthers.has(key) })
  } catch (error) {
    ErrorLog.warn('leftDrafts', error)
  }
}
