import type { Question } from '#assessment/model/Question.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import type { Grade } from '#question-types/rules/grade.ts'
import type { DeliverySettings, DeliveryStatus } from '../../../contract/assessmentEngine.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import { newSecret } from '../../auth/secrets.ts'
import { LongJson } from '../../http/LongJson.ts'
import { deleteInSlices } from '../../store/deleteInSlices.ts'
import type { Store, Value } from '../../store/Store.ts'
import type { Outline } from './route.ts'

export interface Delivery {
  token: string
  kind: 'LIVE' | 'SELF_PACED' | 'PREVIEW'
  ownerId: string
  classId: string | null
  assessmentId: string
  assessmentSectionId: string | null
  /** The same in every class that got it: the assessment, or the question set of a lesson's. */
  workId: string
  lessonId: string | null
  sessionToken: string | null
  title: string
  /** In which the teacher saw the keys, where that is known. */
  language: string | null
  settings: DeliverySettings
  outline: Outline
  status: DeliveryStatus
  deliveredAt: number
  deadline: number | null
  pausedAt: number | null
  endedAt: number | null
}

type Mark = 'seen' | 'skipped' | 'flagged'

export interface StudentDelivery {
  token: string
  deliveryToken: string
  studentId: string
  accountId: string | null
  firstName: string
  lastName: string
  namesakeLogin: string | null
  /** At which a guest takes it. It proves the last answer of one whose session has just ended. */
  device: string | null
  seed: string
  status: 'CREATED' | 'STARTED' | 'ENDED'
  /** The question that the student is on; none before the first and after the last. */
  place: string | null
  /** Ids of questions. */
  marks: Record<Mark, string[]> & { round?: string }
  startedAt: number | null
}

/** One student in one delivery. */
export interface Sitting {
  delivery: Delivery
  student: StudentDelivery
  /** When the student turned in the assignment that it is part of. */
  turnedInAt?: number
}

export interface Attempt {
  seq: number
  id: string
  studentToken: string
  questionId: string
  grade: Grade
  /** Milliseconds. */
  responseTime: number
  answer: Answer
  handScore: number | null
  /** It reached the school after the end. */
  isLate: boolean
  /** Its `answer` is only the beginning. */
  isCut?: boolean
  /** When it came, or when a teacher last scored it by hand. */
  lastUpdatedOn: number
}

type Row = Record<string, Value>

/** Reads the columns that hold JSON. */
function parsed<Stored>(row: Row, ...columns: string[]): Stored {
  return { ...row, ...Object.fromEntries(columns.map((name) => [name, JSON.parse(String(row[name]))])) } as Stored
}

/** Of a delivery: the same in every class that got it. */
const WORK_ID = 'coalesce(original_id, assessment_section_id, assessment_id)'

export function selectDeliveries(db: Store, where: string, ...values: Value[]): Delivery[] {
  const sql = `SELECT token, kind, owner_id AS ownerId, class_id AS classId, assessment_id AS assessmentId,
      assessment_section_id AS assessmentSectionId, ${WORK_ID} AS workId, lesson_id AS lessonId,
      session_token AS sessionToken, title, language, settings, outline, status,
      delivered_at AS deliveredAt, deadline, paused_at AS pausedAt, ended_at AS endedAt
    FROM delivery WHERE ${where}`
  return db.all<Row>(sql, ...values).map((row) => parsed(row, 'settings', 'outline'))
}

export function findDelivery(db: Store, token: string): Delivery | undefined {
  return selectDeliveries(db, 'token = ?', token)[0]
}

export function findQuestion(db: Store, deliveryToken: string, id: string): Question | undefined {
  const sql = 'SELECT content FROM delivery_question WHERE delivery_token = ? AND id = ?'
  const content = db.value<string>(sql, deliveryToken, id)
  return content && JSON.parse(content)
}

export function listQuestions(db: Store, deliveryToken: string): Question[] {
  const sql = 'SELECT content FROM delivery_question WHERE delivery_token = ? ORDER BY position'
  return db.values<string>(sql, deliveryToken).map((content) => JSON.parse(content))
}

function selectStudents(db: Store, where: string, ...values: Value[]): StudentDelivery[] {
  const sql = `SELECT token, delivery_token AS deliveryToken, student_id AS studentId, account_id AS accountId,
      coalesce(first_name, guest_name) AS firstName, coalesce(last_name, '') AS lastName,
      ${NAMESAKE_LOGIN} AS namesakeLogin, device,
      seed, student_delivery.status, place, marks, started_at AS startedAt
    FROM student_delivery LEFT JOIN account ON account.id = account_id WHERE ${where}
    ORDER BY name_key(lastName), name_key(firstName), student_id`
  return db.all<Row>(sql, ...values).map((row) => parsed(row, 'marks'))
}

/** Who was expected in a class session stays on its list; homework is no longer expected of those who left before it. */
const HAS_LEFT = `student_delivery.status = 'CREATED' AND EXISTS (SELECT 1 FROM delivery
  WHERE delivery.token = delivery_token AND kind = 'SELF_PACED'
    AND student_id NOT IN (SELECT account_id FROM class_student WHERE class_id = delivery.class_id))`

export function listStudents(db: Store, deliveryToken: string): StudentDelivery[] {
  return selectStudents(db, `delivery_token = ? AND NOT (${HAS_LEFT})`, deliveryToken)
}

export function findStudent(db: Store, deliveryToken: string, studentId: string): StudentDelivery | undefined {
  return selectStudents(db, 'delivery_token = ? AND student_id = ?', deliveryToken, studentId)[0]
}

export function findSitting(db: Store, studentToken: string): Sitting | undefined {
  const [student] = selectStudents(db, 'token = ?', studentToken)
  return student && { student, delivery: findDelivery(db, student.deliveryToken)! }
}

/** Gives somebody a place in a delivery, unless they have one. Who has a `guestName` has no account. */
export function enrol(db: Store, deliveryToken: string, studentId: string, guestName?: string): StudentDelivery {
  db.run(
    `INSERT INTO student_delivery (token, delivery_token, student_id, account_id, guest_name, seed)
     VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO NOTHING`,
    ...[newSecret(), deliveryToken, studentId, guestName ? null : studentId, guestName ?? null, newSecret()],
  )
  return findStudent(db, deliveryToken, studentId)!
}

/** Everybody on the list of the delivery's class is expected. */
export function enrolClass(db: Store, { token, classId }: Pick<Delivery, 'token' | 'classId'>): void {
  const sql = `SELECT account_id FROM class_student
    WHERE class_id = ? AND account_id NOT IN (SELECT student_id FROM student_delivery WHERE delivery_token = ?)`
  db.together(() => {
    for (const id of db.values<string>(sql, classId, token)) enrol(db, token, id)
  })
}

export function saveStudent(db: Store, student: StudentDelivery): StudentDelivery {
  const { token, device, status, place, marks, startedAt } = student
  db.run(
    'UPDATE student_delivery SET device = ?, status = ?, place = ?, marks = ?, started_at = ? WHERE token = ?',
    ...[device, status, place, JSON.stringify(marks), startedAt, token],
  )
  return student
}

export function withMark(student: StudentDelivery, mark: Mark, questionId: string, isSet = true): StudentDelivery {
  const others = (student.marks[mark] ?? []).filter((id) => id !== questionId)
  return { ...student, marks: { ...student.marks, [mark]: isSet ? [...others, questionId] : others } }
}

/**
 * Letters of a text, and of each of several texts, that lists read. One person may write under hundreds of names, and then all
 * of them together still hold nobody up.
 */
const BEGINNING = { text: 300, part: 50 }

/** What lists read of an answer, as JSON. */
function beginningOf(answer: Answer): string {
  const beginning = new RegExp(`^.{0,${answer.answers ? BEGINNING.part : BEGINNING.text}}`, 'su')
  return JSON.stringify(answer, (key, value) => (key === 'answer' && value ? beginning.exec(value)![0] : value))
}

interface Extent {
  questionId?: string
  withCards?: boolean
  /** Else only the beginning of a long answer comes. */
  isWhole?: boolean
}

/**
 * A student's attempts at one question or at all. The last one counts: late ones stand before all others, which are in
 * their order. Drawings are large, and come only on request, and so does more of a long answer than its beginning.
 */
export function listAttempts(
  db: Store,
  studentToken: string,
  { questionId, withCards = false, isWhole = false }: Extent = {},
): Attempt[] {
  const sql = `SELECT seq, id, student_token AS studentToken, question_id AS questionId, grade,
      coalesce(beginning, answer) AS answer, beginning NOT NULL AS isCut,
      response_time AS responseTime, points AS handScore, is_late AS isLate,
      coalesce(saved_at, created_at) AS lastUpdatedOn, ${withCards ? 'card' : 'NULL'} AS card
    FROM attempt LEFT JOIN hand_score ON hand_score.attempt_seq = seq
      LEFT JOIN answer_beginning ON answer_beginning.attempt_seq = seq AND NOT ?
      LEFT JOIN last_save ON record_id = student_token || '/' || id
    WHERE student_token = ? ${questionId ? 'AND question_id = ?' : ''} ORDER BY is_late DESC, seq`
  return db.all<Row>(sql, Number(isWhole), studentToken, ...(questionId ? [questionId] : [])).map((row) => {
    const { card, ...attempt } = parsed<Attempt & { card: string | null }>(row, 'grade', 'answer')
    // It is stored as the JSON that a page gets.
    const jsonAnswer = card ? (new LongJson(() => [card]) as object as NewCard) : undefined
    const answer = card ? { ...attempt.answer, jsonAnswer } : attempt.answer
    return { ...attempt, answer, isLate: Boolean(attempt.isLate), isCut: Boolean(attempt.isCut) }
  })
}

/** A drawing may come as JSON already. */
export function insertAttempt(
  db: Store,
  now: number,
  attempt: Omit<Attempt, 'seq' | 'handScore' | 'isLate' | 'lastUpdatedOn'> & { isLate?: boolean; card?: string },
): void {
  const { id, studentToken, questionId, grade, responseTime, isLate = false } = attempt
  const { jsonAnswer, ...rest } = attempt.answer
  const answer = JSON.stringify(rest)
  const beginning = beginningOf(rest)
  const card = attempt.card ?? (jsonAnswer ? JSON.stringify(jsonAnswer) : null)
  db.together(() => {
    db.run(
      `INSERT INTO attempt (student_token, id, question_id, grade, response_time, created_at, answer, card, is_late)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[studentToken, id, questionId, JSON.stringify(grade), responseTime, now, answer, card, Number(isLate)],
    )
    if (beginning !== answer) db.run('INSERT INTO answer_beginning VALUES (last_insert_rowid(), ?)', beginning)
  })
}

/** Before the deliveries themselves go. */
export function deleteAnswers(db: Store, deliveryTokens: readonly string[]): Promise<void> {
  const students = 'SELECT token FROM student_delivery WHERE delivery_token IN (SELECT value FROM json_each(?))'
  return deleteInSlices(db, 'attempt', `student_token IN (${students})`, JSON.stringify(deliveryTokens))
}

/** The drawing of an attempt, as JSON. */
export function findCard(db: Store, { studentToken, id }: Pick<Attempt, 'studentToken' | 'id'>): string | null {
  const sql = 'SELECT card FROM attempt WHERE student_token = ? AND id = ?'
  return db.value<string | null>(sql, studentToken, id) ?? null
}

/** Looks a question's attempts up in a list of them. */
export function byQuestion(attempts: readonly Attempt[]): (questionId: string) => Attempt[] {
  const groups = new Map<string, Attempt[]>()
  for (const attempt of attempts) groups.set(attempt.questionId, [...(groups.get(attempt.questionId) ?? []), attempt])
  return (questionId) => groups.get(questionId) ?? []
}
