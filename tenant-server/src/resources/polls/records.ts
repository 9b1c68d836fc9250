import type { NewCard } from '#lesson/model/Lesson.ts'
import type { PollOption } from '#presenter/polls/service/pollOptions.ts'
import type { SilentUser } from '../../../contract/polls.ts'
import type { Store, Value } from '../../store/Store.ts'
import { LONGEST_SESSION } from '../sessions/records.ts'
import { layBackGiven } from './givenPictures.ts'

interface Asking {
  db: Store
  now: number
}

export type PollStatus = 'STARTED' | 'PAUSED' | 'RESUMED' | 'STOPPED'

export interface Silent extends SilentUser {
  /** Of a student of the school, who may be called otherwise by the time that the poll is read. */
  studentId?: string | null
}

/** A poll without its card. */
export interface PollRow {
  id: string
  trackerId: string
  teacherId: string
  classId: string | null
  lessonId: string | null
  cardId: string | null
  activityType: { id: string }
  activityOptions: PollOption[]
  instructions: string
  status: PollStatus
  startTime: number
  stopTime: number | null
  unresponded: Silent[]
  /** While its session runs. */
  sessionToken: string | null
}

/** What a student has said: one of the three. */
export interface PollAnswer {
  answer?: string
  optionAnswers?: { id: string; activityOptionId: string }[]
  jsonAnswer?: NewCard
}

export interface ResponseRow {
  id: string
  pollId: string
  member: string
  studentId: string | null
  name: string
  /** Milliseconds from the poll's start; no two answers to a poll have the same. */
  responseTime: number
  /** A `PollAnswer` as JSON. */
  answer: string
}

const RESPONSES = `
  SELECT id, poll_id AS pollId, member, student_id AS studentId, name, response_time AS responseTime,
    answer
  FROM poll_response`

/** The latest first. One whose session has run out of time counts as stopped. */
export function selectPolls({ db, now }: Asking, where: string, ...values: Value[]): PollRow[] {
  const rows = db.all<Omit<PollRow, 'unresponded'> & Record<'typeId' | 'options' | 'unresponded', string>>(
    `SELECT id, poll.tracker_id AS trackerId, poll.teacher_id AS teacherId, poll.class_id AS classId,
       poll.lesson_id AS lessonId, card_id AS cardId, type_id AS typeId, options, instructions,
       iif(token IS NULL, 'STOPPED', status) AS status, poll.started_at AS startTime, stopped_at AS stopTime,
       unresponded, token AS sessionToken
     FROM poll LEFT JOIN class_session ON class_session.tracker_id = poll.tracker_id AND class_session.started_at > ?
     WHERE ${where} ORDER BY position DESC`,
    now - LONGEST_SESSION,
    ...values,
  )
  return rows.map(({ typeId, options, unresponded, ...row }) => ({
    ...row,
    activityType: { id: typeId },
    activityOptions: JSON.parse(options),
    unresponded: JSON.parse(unresponded),
  }))
}

export function findPoll(asking: Asking, id: string): PollRow | undefined {
  return selectPolls(asking, 'id = ?', id)[0]
}

/** The poll of a session that nobody has stopped yet. */
export function findOpenPoll(asking: Asking, trackerId: string | null | undefined): PollRow | undefined {
  return selectPolls(asking, "poll.tracker_id = ? AND status != 'STOPPED'", trackerId ?? null)[0]
}

export function insertPoll(db: Store, poll: Omit<PollRow, 'sessionToken'>, card: NewCard): void {
  db.run(
    `INSERT INTO poll (id, tracker_id, teacher_id, class_id, lesson_id, card_id, type_id, options, instructions, status,
       started_at, stopped_at, unresponded, card)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ...[poll.id, poll.trackerId, poll.teacherId, poll.classId, poll.lessonId, poll.cardId, poll.activityType.id],
    ...[JSON.stringify(poll.activityOptions), poll.instructions, poll.status, poll.startTime, poll.stopTime],
    ...[JSON.stringify(poll.unresponded), JSON.stringify(card)],
  )
}

export function readPollCard(db: Store, pollId: string): NewCard {
  return JSON.parse(readCardText(db, pollId))
}

/** As JSON. */
export function readCardText(db: Store, pollId: string): string {
  return db.value<string>('SELECT card FROM poll WHERE id = ?', pollId)!
}

export function findResponse(db: Store, id: string): ResponseRow | undefined {
  const stored = db.one<ResponseRow>(`${RESPONSES} WHERE id = ?`, id)
  return stored && { ...stored, answer: layBackGiven(stored.answer, () => readCardText(db, stored.pollId)) }
}

/** A response without what was answered, and how many bytes are stored of that. */
export type Answered = Omit<ResponseRow, 'answer'> & { size: number }

/** Who has answered when, the earliest first, of one member or of all. The answers may be drawings: read them one by one. */
export function listAnswered(db: Store, pollId: string, member?: string): Answered[] {
  const sql = `
    SELECT id, poll_id AS pollId, member, student_id AS studentId, name, response_time AS responseTime,
      octet_length(answer) AS size
    FROM poll_response WHERE poll_id = ? AND member = coalesce(?, member) ORDER BY response_time`
  return db.all(sql, pollId, member ?? null)
}

type LatestResponse = Pick<ResponseRow, 'id' | 'responseTime' | 'answer'>

export function findLatestResponse(db: Store, pollId: string, member: string): LatestResponse | undefined {
  return db.one(
    `SELECT id, response_time AS responseTime, answer FROM poll_response
     WHERE poll_id = ? AND member = ? ORDER BY response_time DESC LIMIT 1`,
    ...[pollId, member],
  )
}

export function findResponders(db: Store, pollId: string): Set<string> {
  return new Set(db.values<string>('SELECT DISTINCT member FROM poll_response WHERE poll_id = ?', pollId))
}

/** An answer comes after all that are stored, also within one millisecond and when the clock was put back. */
export function insertResponse(db: Store, response: ResponseRow): void {
  const { id, pollId, member, studentId, name, responseTime, answer } = response
  db.run(
    `INSERT INTO poll_response (id, poll_id, member, student_id, name, answer, response_time)
     SELECT ?, ?, ?, ?, ?, ?, max(?, coalesce(max(response_time) + 1, 0)) FROM poll_response WHERE poll_id = ?`,
    ...[id, pollId, member, studentId, name, answer, responseTime, pollId],
  )
}

export function addPollFile(db: Store, pollId: string, fileId: string, member: string | null = null): void {
  db.run('INSERT OR IGNORE INTO poll_file (file_id, poll_id, member) VALUES (?, ?, ?)', fileId, pollId, member)
}

export function addPollActivity(db: Store, pollId: string, activityId: string): void {
  db.run('INSERT OR IGNORE INTO poll_activity SELECT id, ? FROM learning_activity WHERE id = ?', pollId, activityId)
}

export function countAnswers(db: Store, pollId: string, member: string): number {
  return db.value<number>('SELECT count(*) FROM poll_response WHERE poll_id = ? AND member = ?', pollId, member)!
}

/** Those on the cards of the polls that the condition names. */
export function findPolledActivities(db: Store, where: string, value: string): string[] {
  return db.values(
    `SELECT DISTINCT activity_id FROM poll_activity JOIN poll ON poll.id = poll_id WHERE ${where}`,
    value,
  )
}
