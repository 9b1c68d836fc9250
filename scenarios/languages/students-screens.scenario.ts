/*
 * Lists the screens a student meets and hands them to the shared walk, each with its route and a
 * mark to be found there. Some routes are fixed or looked up by a query; others are functions that
 * first build the needed state, such as homework or a running poll, and then return the address.
 */
import type { Question } from '#assessment/model/Question.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { findStudent } from '#tenant-server/src/resources/assessmentEngine/records.ts'
import { startSelfPaced } from '#tenant-server/src/resources/assessmentEngine/selfPaced.ts'
import { storeQuiz } from '../support/delivery.ts'
import { joinClass } from '../support/learners.ts'
import { entry, first, MATHS, type Screen, type Story, walkThrough } from '../support/walkThrough.ts'

/**
 * Spread into the entries that need a signed-in student. The entrance leaves it out and so names
 * no account.
 */
const pupil = { as: 'student1', sizes: ['laptop', 'phone'] } as const satisfies Partial<Screen>
const RESPONSE = first(
  "SELECT 'myresponse/' || r.id AS route FROM assignment_response r JOIN account a ON a.id = account_id WHERE login = 'student1'",
)

walkThrough([
  { name: 'entrance', sizes: ['laptop', 'phone'], route: 'roster', mark: '.ov-learner-join__code' },
  { name: 'student class', ...pupil, route: MATHS, mark: 'text=Maths 5B' },
  { name: 'student response', ...pupil, route: RESPONSE, mark: 'text=Fractions' },
  ...(['trueFalse', 'sort', 'match', 'draggedBlanks'] as const).map(
    (type): Screen => ({
      name: `student answer ${type}`,
      ...pupil,
      // A function, because the homework can be stored only once the story's school exists.
      route: (story) => giveHomework(story, SAMPLES[type]),
      mark: '.ov-question-text, .ov-text-with-blanks',
    }),
  ),
  { name: 'student poll', ...pupil, route: openPoll, mark: '[type=radio]' },
])

/**
 * Stores a quiz with this one question and starts it for student1 alone. The address holds the
 * student's own token first and the assessment's second; the former can be looked up only after
 * the start has returned the latter.
 */
function giveHomework({ school }: Story, question: Question): string {
  const { teacher, ...quiz } = storeQuiz(school, 'Homework', [question])
  const { id } = school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
  const { token } = startSelfPaced(teacher, { ...quiz, studentIds: [id] })
  return `self-paced-assessment/${findStudent(school.db, token, id)!.token}/${token}`
}

/**
 * Sets up a live poll with a teacher's board and a phone, and returns the address the phone ends
 * up at. The board must show its session code before the phone joins.
 */
async function openPoll({ school, visit }: Story): Promise<string> {
  const { id } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  const board = await visit({ as: 'teacher', route: `presenter/${entry(school, 'Fractions').objectId}/section/${id}` })
  await board.locator('.session-code').waitFor()
  const phone = await visit({ as: 'student1' })
  await joinClass(phone, school.url, 'MATH5')
  const panel = board.getByRole('complementary', { name: 'Class session' })
  // Clicked one after the other, as the order matters: the poll first, then its kind.
  for (const name of ['Poll', 'True / False']) await panel.getByRole('button', { name, exact: true }).click()
  await phone.getByRole('radio').first().waitFor()
  // Turns a hash such as #!/roster into the bare route roster.
  return new URL(phone.url()).hash.replace('#!/', '')
}
