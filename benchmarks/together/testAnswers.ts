/*
 * Takes one test as the same student on several devices and checks two promises: an answer the
 * server accepted is still stored, and an answer replaces just the one its page knew of. A page is
 * a player store on top of a sitting that turns its calls into requests of that device. Three
 * shared records feed the check: what a page showed for a question when she chose or submitted,
 * what was known when an answer first went out, and which answers were accepted. Settling waits
 * until the pages are idle and holds these records against the stored attempts.
 */
import './page.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import { AssessmentPlayerStore } from '#question-types/player/AssessmentPlayerStore.ts'
import type { Sitting } from '#question-types/player/Sitting.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { SentAnswer, StudentStart } from '#tenant-server/contract/assessmentEngine.ts'
import { startSelfPaced } from '#tenant-server/src/resources/assessmentEngine/selfPaced.ts'
import { readQuestion } from '#tenant-server/src/resources/assessments/readQuestion.ts'
import { createAssessment } from '#tenant-server/src/resources/assessments/saveAssessment.ts'
import { storeContent } from '#tenant-server/src/resources/assessments/storeContent.ts'
import type { Device } from './Device.ts'
import { actorOf, idOf, type Kind, until } from './Play.ts'

const QUESTIONS = 4

interface Stored {
  id: string
  questionId: string
  isLate: number
}

/** A student takes a test on the laptop and on the phone, and may change what she has answered. */
export const testAnswers: Kind = async (school, devices, random) => {
  await Promise.all(devices.map((device) => device.signIn('student1')))
  const teacher = actorOf(school, 'teacher')
  const settings = { allowNavigateQuestionSet: true, allowResubmitResponse: true, allowSkipQuestion: true }
  const open = createAssessment(teacher, { title: 'Quiz', ...settings })
  const questions = Array.from({ length: QUESTIONS }, () =>
    readQuestion(SAMPLES.choice, generateHouseId(), generateHouseId),
  )
  storeContent(teacher, open, { sections: [{ settings: { title: 'Warm-up' }, questions }] })
  const classId = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id
  const studentIds = [idOf(school.db, 'student1')]
  const { token } = startSelfPaced(teacher, { assessmentId: open.assessmentId, classId, studentIds })

  const confirmed = new Set<string>()
  /** By the id of each answer that has gone out: which earlier one its student had before her. */
  const known = new Map<string, string | undefined>()
  /** The same for what is chosen, by device and question. */
  const seen = new Map<string, string | undefined>()
  // Has to run before the answer is set or sent, so that the attempt noted is the one she had
  // before her; undefined means none yet.
  const look = (place: number, { currentQuestion: { id, feedBack } }: AssessmentPlayerStore) =>
    seen.set(`${place}/${id}`, feedBack?.attemptId)
  const begin = (device: Device, place: number) =>
    device.run(() => {
      const noteAnswer = ({ attemptId = '', activityId }: SentAnswer, isTaken: boolean) => {
        // Called when an answer goes out and again once it is taken. The first call stands, since
        // she may have looked at a newer attempt by then.
        if (!known.has(attemptId)) known.set(attemptId, seen.get(`${place}/${activityId}`))
        if (isTaken) confirmed.add(attemptId)
      }
      const store = new AssessmentPlayerStore({ assessmentToken: token }, sitWith(device, token, noteAnswer))
      void store.startAssessment()
      return store
    })
  const pages = devices.map(begin)
  return {
    act(place) {
      const [device, page] = [devices[place]!, pages[place]!]
      device.run(() => {
        const chance = random()
        if (chance < 0.1) {
          // The exit isn't awaited, so the old page may still be finishing while the new one
          // starts. What was seen on this device stays noted until the next look.
          void page.exitAssessment()
          pages[place] = begin(device, place)
        } else if (chance < 0.5) {
          look(place, page)
          choose(page, random)
        } else if (chance < 0.75) {
          if (page.canSubmit) look(place, page)
          void page.submitAnswer()
        } else if (chance < 0.9) void page.gotoNextQuestion()
        else {
          const { questionSet } = page
          const other = questionSet[Math.floor(random() * questionSet.length)]
          // A question not seen yet, or an empty set, leads to a refresh instead.
          void (other?.seen ? page.gotoQuestionById(other.questionId) : page.refresh())
        }
      })
    },
    async settle() {
      for (const page of pages) {
        page.line.wake()
        await until(() => !page.loading, 'a page has done what it was asked for')
      }
      const sql = `SELECT id, question_id AS questionId, is_late AS isLate FROM attempt
        JOIN student_delivery ON token = student_token WHERE delivery_token = ? ORDER BY seq`
      const stored = school.db.all<Stored>(sql, token)
      // Late ones don't count.
      const counting = stored.filter(({ isLate }) => !isLate)
      // Late attempts are included here: they don't count, but they must not vanish.
      const lost = [...confirmed].filter((id) => !stored.some((one) => one.id === id))
      // The nearest earlier answer to the same question must be the one the page knew. If B
      // follows A and was sent with A in view, it passes; if nothing was in view, it is reported.
      // A first answer has nothing before it and passes.
      const unseen = counting.filter(({ id, questionId }, place) => {
        const before = counting.slice(0, place).findLast((one) => one.questionId === questionId)
        return before && known.get(id) !== before.id
      })
      return [
        ...lost.map((id) => `${id} was submitted, and is gone`),
        ...unseen.map(({ id }) => `${id} has replaced an answer that its page didn’t know`),
      ]
    },
  }
}

function choose({ currentQuestion, setAnswer }: AssessmentPlayerStore, random: Random): void {
  const options = currentQuestion.activityOptions ?? []
  const option = options[Math.floor(random() * options.length)]
  if (option) setAnswer(true, { optionAnswers: [{ activityOptionId: option.id }] })
}

function sitWith(device: Device, token: string, onAnswer: (sent: SentAnswer, isTaken: boolean) => void): Sitting {
  let studentAssessmentToken = ''
  // The token is read at each call and is empty until init has stored the one from the server.
  const ask = <Data>(operation: string, body: object = {}) =>
    device.post<Data>(`assessmentEngine/${operation}`, { studentAssessmentToken, ...body })
  return {
    async init() {
      const start = await ask<StudentStart>('startStudentAssessment', { assessmentToken: token })
      studentAssessmentToken = start.studentAssessmentToken
      return start
    },
    async submitResponse(sent) {
      // Noted before sending, so an answer whose reply gets lost still has its predecessor on
      // record. It is confirmed after a reply that doesn't say overtaken; a failed request leaves
      // it unconfirmed. Skipped questions are in neither record.
      if (!sent.skipped) onAnswer(sent, false)
      const reply = await ask<Awaited<ReturnType<Sitting['submitResponse']>>>('submitAnswer', sent)
      if (!sent.skipped && !reply.isOvertaken) onAnswer(sent, true)
      return reply
    },
    nextQuestion: (questionId) => ask('nextQuestion', { questionId }),
    gotoQuestion: (questionId) => ask('gotoQuestion', { questionId: String(questionId) }),
    getQuestionSet: () => ask('getQuestionSet'),
    flagQuestion: (questionId, flagged) => ask('flagQuestion', { questionId, flagged }),
    finishAssessment: (round) => ask('finishAssessment', { round }),
  }
}
