import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper as storage } from '#foundation/utils/StorageHelper.ts'

/** Followed by the student's assessment token, it names what that student is writing there. */
export const DRAFTS_KEY = 'assessment-drafts/'

/** Hands in what a student had begun when an assessment ended and its page was gone. */
export const handInLeftDrafts = (): Promise<void> => handIn(listLeft(), false)

/** Hands in all that a student has submitted in these assessments, and what was begun in those that have ended. */
export const handInSubmitted = (studentAssessmentTokens: readonly string[]): Promise<void> =>
  handIn(
    listLeft().filter((token) => studentAssessmentTokens.includes(token)),
    true,
  )

const listLeft = () =>
  Object.keys(localStorage).flatMap((key) => (key.startsWith(DRAFTS_KEY) ? key.slice(DRAFTS_KEY.length) : []))

async function handIn(studentAssessmentTokens: string[], withSubmitted: boolean): Promise<void> {
  if (studentAssessmentTokens.length === 0) return
  try {
    const userToken = storage.getValue<string>(CONSTANTS.STORAGE.USER_TOKEN)
    const player = await import('#question-types/player/handInLeftDrafts.ts')
    await player.handInLeftDrafts(studentAssessmentTokens, { userToken, withSubmitted })
  } catch (error) {
    ErrorLog.warn('leftDrafts', error)
  }
}
