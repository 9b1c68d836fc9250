import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { tabLearner } from '#foundation/users/tabLearner.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** Followed by the student's assessment token, it names what that student is writing there. */
export const DRAFTS_KEY = 'assessment-drafts/'

/** Hands in what a student had begun when an assessment ended and its page was gone. */
export async function handInLeftDrafts(): Promise<void> {
  try {
    const keys = Object.keys(localStorage).filter((key) => key.startsWith(DRAFTS_KEY))
    if (keys.length === 0) return
    const userToken = tabLearner.read()[CONSTANTS.STORAGE.USER_TOKEN]
    const player = await import('#question-types/player/handInLeftDrafts.ts')
    await player.handInLeftDrafts(
      keys.map((key) => key.slice(DRAFTS_KEY.length)),
      { userToken },
    )
  } catch (error) {
    ErrorLog.warn('leftDrafts', error)
  }
}
