/*
 * Maps the poll routes to handlers that check rights, call the poll modules and shape the reply.
 * Teachers start a poll, tie it to a card and read results. Learners fetch the question and send
 * answers or photos under a user token, on routes with public access. Where a handler has slow
 * work to await, it does that first and returns a function that does the storing. The reading
 * routes decide per poll how much the caller sees, from the full named responses down to the bare
 * question.
 */
import { z } from 'zod'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { kindOf, POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { LongJson } from '../../http/LongJson.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { inWorker } from '../../work/inWorker.ts'
import { countLessonDeliveries } from '../assessmentEngine/runningDelivery.ts'
import { teachesClass } from '../classes/rights.ts'
import { findLessonIdOfCard } from '../lessons/records.ts'
import { EVEN_OVER, findRunningOfTeacher } from '../sessions/records.ts'
import { spendAsLearner } from '../sessions/spendAsLearner.ts'
import { answerPoll } from './answerPoll.ts'
import { isPhoto } from './isPhoto.ts'
import { findPollsByLesson, findPollsBySession, toList } from './listPolls.ts'
import { readAnswerBody } from './readSentAnswer.ts'
import { addPollFile, findPoll, findResponse, readPollCard, selectPolls } from './records.ts'
import { mayReadPoll, mayReuseQuestion, maySeeResults, requireAsked, requireAskedNow, requirePoll } from './rights.ts'
import { findSilentUsers } from './runningPoll.ts'
import { LONGEST_READ_AT_ONCE } from './shownCard.ts'
import { POLL_QUESTION, startPoll } from './startPoll.ts'
import {
  findWithheld,
  listOwnResponses,
  listResponses,
  responseWriter,
  toQuestion,
  toSilentUsers,
  withoutLong,
} from './toWire.ts'
import { withoutHidden } from './withoutHidden.ts'

const MB = 1024 * 1024
/**
 * Leaving the field out gives undefined, which counts as off wherever these handlers test it.
 */
const flag = z.boolean().optional()

/** Questions that a teacher puts to a running session, and the students' answers. */
export const polls = resource({
  'POST /poll/startPollQuestion': {
    access: 'staff',
    limit: 4 * MB,
    body: { pollQuestion: POLL_QUESTION },
    answer: (call) => ({ pollId: startPoll(call, call.body.pollQuestion) }),
  },
  /** Notes which card shows the latest poll of the teacher's session. */
  'POST /poll/bindPollCardToSession': {
    access: 'staff',
    body: { cardId: id },
    answer: (call) => {
      // With no running session the tracker id becomes null, and an SQL comparison with null
      // matches no row, so latest is undefined and requirePoll has to deal with a missing id.
      const [session] = findRunningOfTeacher(call.db, call.user.id, call.now)
      // Takes the first row as the latest poll, so this relies on selectPolls putting the newest
      // first.
      const [latest] = selectPolls(call, 'poll.tracker_id = ?', session?.trackerId ?? null)
      call.db.run('UPDATE poll SET card_id = ? WHERE id = ?', call.body.cardId, requirePoll(call, latest?.id).id)
    },
  },

  'POST /poll/findPollQuestion': {
    access: 'public',
    body: { id, userToken: line.optional() },
    answer: (call) => {
      const { poll, learner } = requireAsked(call, call.body.id, call.body.userToken)
      const responses = listOwnResponses(call.db, poll, learner.userToken)
      const card = readPollCard(call.db, poll.id)
      // Learners work on a card only where they draw on it.
      const isWorkedOn = POLL_KINDS[kindOf(poll)!].answer === 'card'
      return { ...toQuestion(poll), card: isWorkedOn ? card : withoutHidden(card), responses }
    },
  },
  'POST /poll/sendPollResponse': {
    access: 'public',
    // Somebody may have written by hand for a whole lesson.
    studentLimit: 10 * MB,
    answer: async (call) => {
      // Counts characters, not bytes. Parsing a long body on the main thread would hold up other
      // requests, so only texts above the limit go to the worker; one of exactly
      // LONGEST_READ_AT_ONCE is still read here.
      const isLong = call.text.length > LONGEST_READ_AT_ONCE
      const sent = isLong ? await inWorker('readAnswerBody', call.text) : readAnswerBody(call.text)
      // The time is replaced only in a copy of the call, for this check alone; the storing step
      // below uses call.begunAt instead.
      const { learner } = requireAsked({ ...call, now: EVEN_OVER }, sent.activityId, sent.from)
      // A drawing on a photo takes its time to come.
      return () => ({ id: answerPoll({ ...call, now: call.begunAt }, learner, sent) })
    },
  },
  /** A photo for an answer to the running poll, whichever lesson the page names. */
  'POST /api/poll/v1/uploadResponseFile/:lessonId': {
    access: 'public',
    outsideRoot: true,
    upload: { limit: 5 * MB, types: /^image\/(?!svg)/ },
    answer: async (call) => {
      const { db, files, file } = call
      if (!(await isPhoto(file.path))) throw refusal(400, MESSAGE_KEYS.fileTooLarge).at('file')
      return () => {
        // Looked up inside the returned function, after the photo check has been awaited, so the
        // poll and learner are those found at storing time.
        const { poll, learner } = requireAskedNow(call)
        const { userToken } = learner
        // Comes before the file is kept, so a refusal thrown here leaves no stored file and no
        // poll entry behind.
        spendAsLearner(call, userToken, file.size)
        // Keeping the file and linking it to the poll and user token belong together: a file
        // without its link could not be traced to the poll.
        const url = db.together(() => {
          const { id: fileId } = files.keep(file)
          addPollFile(db, poll.id, fileId, userToken)
          return downloadPath(fileId)
        })
        return answer({ url }, { url })
      }
    },
  },

  'POST /lessonSession/findPollById': {
    access: 'signed-in',
    body: { pollId: id, latestResponsesOnly: flag, shortDrawingsOnly: flag },
    answer: (call) => {
      const { db, user, body } = call
      const poll = findPoll(call, body.pollId)
      const isTeacher = poll && mayReadPoll(db, user, poll)
      // Asked only for callers who are not the teacher, so at most one of the two flags is true
      // and the branches below can test them in turn.
      const isResultOpen = poll && !isTeacher && maySeeResults(call, poll)
      if (!poll || !(isTeacher || isResultOpen || mayReuseQuestion(call, poll)))
        throw refusal(403, MESSAGE_KEYS.accessDenied)
      const { latestResponsesOnly: latestOnly, shortDrawingsOnly: shortOnly } = body
      // Anyone but the teacher gets the responses nameless, even when the results are open to
      // them.
      const responses = listResponses(db, poll, { latestOnly, shortOnly, nameless: !isTeacher })
      const card = readPollCard(db, poll.id)
      const question = { ...toQuestion(poll), card }
      if (isTeacher)
        return { ...question, responses, silentUsers: toSilentUsers(db, poll, findSilentUsers(call, poll)) }
      // The base for everyone but the teacher. Setting sessionToken to undefined after the spread
      // overrides the one from the question, and JSON leaves such a field out. The empty lists
      // stay unless the next line puts the responses in.
      const opened = { ...question, sessionToken: undefined, responses: [], silentUsers: [] }
      if (isResultOpen) return { ...opened, responses }
      // A question may itself have been made of a student's answer.
      const isOfLesson = card.id && findLessonIdOfCard(db, card.id) === poll.lessonId
      // Reached only through mayReuseQuestion. The card goes out whole if it has an id and belongs
      // to the poll's own lesson; otherwise just its styles do, so a student's work is not passed
      // on with the question.
      return { ...opened, isQuestionOnly: true, card: isOfLesson ? card : { styles: card.styles } }
    },
  },
  'POST /poll/getPollResponses': {
    access: 'staff',
    body: { pollId: id, latestResponsesOnly: flag, shortDrawingsOnly: flag },
    answer: (call) => {
      const { pollId, latestResponsesOnly: latestOnly, shortDrawingsOnly: shortOnly } = call.body
      return listResponses(call.db, requirePoll(call, pollId), { latestOnly, shortOnly })
    },
  },
  'POST /poll/findPollResponse': {
    access: 'signed-in',
    body: { id, shortDrawingsOnly: flag },
    answer: (call) => {
      const { db, user, body } = call
      const response = findResponse(db, body.id)
      const poll = response && findPoll(call, response.pollId)
      const isTeacher = poll && mayReadPoll(db, user, poll)
      // Open results are not enough for a single response: one that is withheld stays closed to
      // everybody but the teacher.
      const isOpen = poll && (isTeacher || (maySeeResults(call, poll) && !findWithheld(db, poll).has(response.id)))
      if (!isOpen) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const write = responseWriter(db, poll, !isTeacher)
      // The reply is a list even though it holds one response. The writer is made without names
      // for callers other than the teacher.
      return new LongJson(() => [write(body.shortDrawingsOnly ? withoutLong(poll, response) : response)])
    },
  },
  'POST /poll/findPollsByLesson': {
    access: 'staff',
    body: { lessonId: id.optional(), sectionId: id.optional(), withCards: flag },
    answer: (call) =>
      toList(call, findPollsByLesson(call, call.body.lessonId, call.body.sectionId), call.body.withCards),
  },
  'POST /poll/findPollsBySession': {
    access: 'staff',
    body: { sessionTrackerId: id, withCards: flag },
    answer: (call) => toList(call, findPollsBySession(call, call.body.sessionTrackerId), call.body.withCards),
  },
  'POST /poll/getPollCountForSession': {
    access: 'staff',
    body: { sessionTrackerId: id },
    // Counts the same list that findPollsBySession returns to its own route, so the two agree.
    answer: (call) => ({ count: findPollsBySession(call, call.body.sessionTrackerId).length }),
  },
  'POST /poll/getAssessmentCountForLesson': {
    access: 'staff',
    body: { lessonId: id, sectionId: id },
    answer: (call) => {
      const { db, user, body } = call
      // The right is checked against the class in sectionId, before anything is counted.
      if (!teachesClass(db, user.id, body.sectionId)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return { count: countLessonDeliveries(call, body.lessonId, body.sectionId) }
    },
  },
})
