/*
 * Starts a poll in a session: checks the question, cleans its card, stores both and announces
 * them. The cleaned card is the source for all that follows, as its JSON is searched for the files
 * and activities that get linked to the poll. Those links are what the rights checks later go by
 * when somebody opens a picture or an activity. The session is told last, once there is a poll to
 * fetch.
 */
import { z } from 'zod'
import { kindOf } from '#presenter/polls/service/pollKinds.ts'
import { POLL_REFUSALS, PRESENTER_VERSION } from '../../../contract/polls.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import type { Session } from '../../auth/sessions.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { announceDelivery } from '../feed/announceDelivery.ts'
import { titleOfPoll } from '../feed/postedPolls.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { beginActivity } from '../sessions/activities.ts'
import type { SessionCall } from '../sessions/records.ts'
import { requirePresented } from '../sessions/rights.ts'
import { showActivities } from '../sessions/shownToLearners.ts'
import { setPaused, tell } from '../sessions/syncSession.ts'
import { noteTaught } from '../sessions/whoTeaches.ts'
import { addPollActivity, addPollFile, insertPoll } from './records.ts'
import { POLL_CARD, toShownCard } from './shownCard.ts'

export const POLL_QUESTION = z.object({
  sessionToken: line,
  activityType: z.object({ id }),
  activityOptions: z.array(z.object({ id, optionText: line, textKey: line.optional() })).optional(),
  instructions: line.optional(),
  lessonId: id.optional(),
  card: POLL_CARD.optional(),
})

/** Puts a question to a session in place of whatever runs there. Answers with the poll's id. */
export function startPoll(
  call: Actor & SessionCall & { session: Session },
  question: z.infer<typeof POLL_QUESTION>,
): string {
  const { db, now, user } = call
  const { sessionToken, activityType, activityOptions = [], instructions = '', lessonId = null } = question
  const session = requirePresented(call, user, sessionToken)
  // Options with the ids a, b, a make a set of two against a length of three and are refused. No
  // options at all pass this check, 0 against 0.
  const hasOwnIds = new Set(activityOptions.map((option) => option.id)).size === activityOptions.length
  if (!kindOf(question) || !hasOwnIds) throw refusal(400, POLL_REFUSALS.invalidPoll)
  // A question without a card still gets one, made from an empty object, so the poll row has JSON
  // to read back.
  const card = toShownCard(question.card)
  const pollId = call.newId()
  db.together(() => {
    beginActivity(call, session)
    const asked = {
      trackerId: session.trackerId!,
      teacherId: user.id,
      classId: session.classId,
      lessonId,
      cardId: null,
    }
    const times = { status: 'STARTED' as const, startTime: now, stopTime: null, unresponded: [] }
    insertPoll(db, { id: pollId, activityType, activityOptions, instructions, ...asked, ...times }, card)
    const text = JSON.stringify(card)
    // Stored without a member, a file counts as the teacher's, and learners of the session may
    // open it until the poll stops. Hence the check: a card could otherwise open a file to the
    // class just by naming its id.
    for (const fileId of findFileIds(text)) if (mayUseFile(call, fileId)) addPollFile(db, pollId, fileId)
    const audience = { sessionToken, address: `${sessionToken}.learner` }
    // These rows let askedInPoll grant the activities to those who may read the poll or see its
    // results.
    for (const activityId of showActivities(call, audience, text)) addPollActivity(db, pollId, activityId)
    setPaused(call, sessionToken, false)
    const title = titleOfPoll(instructions, card)
    announceDelivery(call, { type: 'POLL_CARD', id: pollId, title, classId: session.classId })
  })
  noteTaught(call, sessionToken, call.session.browser)
  // Carries only the id and the version, so pages have to fetch the question, which must be stored
  // by then.
  tell(call, sessionToken, SESSION_MESSAGE_TYPES.QUESTION_START, { id: pollId, presenterVersion: PRESENTER_VERSION })
  return pollId
}
