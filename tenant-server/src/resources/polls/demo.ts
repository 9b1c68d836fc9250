/*
 * Seeds a school with a session that is already over: three stopped polls, the students' answers
 * to them, and a lesson that holds the questions and a card showing the polls. listPolls writes
 * the contents down as data, with card, text and box building the cards, and addDemoPolls turns
 * them into rows. Ids are drawn before anything is stored, because the lesson's poll card names
 * the polls and the polls name the lesson. Lesson, tracker and delivery are stored before the
 * polls that carry their ids.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { POLL_KINDS, type PollKind } from '#presenter/polls/service/pollKinds.ts'
import type { PollOption } from '#presenter/polls/service/pollOptions.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { insertPoll, insertResponse, type PollAnswer } from './records.ts'

const MINUTE = 60_000
const SIZE = { width: 1280, height: 720 }
const [NAVY, BLUE, ORANGE, GREEN] = ['#1d2b4f', '#2f6fed', '#f08a24', '#1f9d6b']
const LESSON_NAME = 'Halves and quarters'

interface DemoPoll {
  kind: PollKind
  card: NewCard
  options?: PollOption[]
  /** Of each student, in the class's order. */
  answers: PollAnswer[][]
  /** On the poll card's canvas. */
  place: { left: number; top: number }
}

/** A past session of the demo class with three polls, and the lesson whose poll card shows them. */
export function addDemoPolls({ db, now, teacherId, studentIds }: DemoSchool): void {
  // Two days back, so that the 45 minutes of the session lie in the past. The times of the polls
  // count from here.
  const startedAt = now - 2 * 24 * 60 * MINUTE
  // The lesson is stored as the teacher's and at the session's start, not at the time of seeding.
  const teacher = { db, now: startedAt, user: findUser(db, teacherId)!, newId: generateHouseId }
  const classId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  const [trackerId, cardId] = [generateHouseId(), generateHouseId()]
  const polls = listPolls().map((poll) => ({ ...poll, id: generateHouseId() }))
  const anchors = polls.map(({ id: pollId, place }) => ({
    type: COMPONENT_TYPE.POLL,
    styles: place,
    blob: { bubbleMetadata: { pollId, styles: SIZE, relativeId: generateHouseId(false) } },
  }))
  const pollCard: NewCard = {
    id: cardId,
    type: 'POLL',
    visible: true,
    isTeacherCard: true,
    styles: SIZE,
    components: anchors,
  }
  const cards = [...polls.map(({ card }) => card), pollCard]
  const { objectId: lessonId } = storeLesson(teacher, { name: LESSON_NAME, styles: { cardAspectRatio: '16:9' }, cards })
  db.run(
    'INSERT INTO session_tracker (id, class_id, teacher_id, started_at, ended_at) VALUES (?, ?, ?, ?, ?)',
    ...[trackerId, classId, teacherId, startedAt, startedAt + 45 * MINUTE],
  )
  db.run(
    'INSERT INTO delivered_lesson (tracker_id, lesson_id, name, delivered_at) VALUES (?, ?, ?, ?)',
    ...[trackerId, lessonId, LESSON_NAME, startedAt],
  )

  const students = studentIds.map((id) => findUser(db, id)!)
  const users = students.map(({ id, firstName, lastName }) => ({
    ...{ userToken: id, studentId: id },
    userName: `${firstName} ${lastName}`,
  }))
  for (const [index, { id, kind, card, options = [], answers }] of polls.entries()) {
    // The polls begin 10, 20 and 30 minutes into the session and run for 3 each, so the last ends
    // at minute 33 of 45.
    const startTime = startedAt + (index + 1) * 10 * MINUTE
    const asked = { activityType: { id: POLL_KINDS[kind].typeId }, activityOptions: options, instructions: '' }
    const over = { status: 'STOPPED' as const, startTime, stopTime: startTime + 3 * MINUTE }
    // A student without an entry counts as silent, like one with an empty list: the creative poll
    // has four entries, so a fifth student is silent there.
    const unresponded = users.filter((_, place) => !answers[place]?.length)
    insertPoll(db, { id, trackerId, teacherId, classId, lessonId, cardId, ...asked, ...over, unresponded }, card)
    for (const [place, { userToken: member, userName: name }] of users.entries()) {
      for (const answer of answers[place] ?? []) {
        // Students answer 9 seconds apart, the first after 9 and the fifth after 45, well within
        // the poll's 3 minutes. Two words of one student share a time.
        const said = { responseTime: 9000 * (place + 1), answer: JSON.stringify(answer) }
        insertResponse(db, { id: generateHouseId(), pollId: id, member, studentId: member, name, ...said })
      }
    }
  }
}

function listPolls(): DemoPoll[] {
  // Drawn once per call, so the ids in the answers are those of the options that are stored with
  // the poll.
  const options = ['A', 'B', 'C'].map((optionText) => ({ id: generateHouseId(), optionText }))
  const choose = (index: number) => [
    { optionAnswers: [{ id: options[index]!.id, activityOptionId: options[index]!.id }] },
  ]
  const words = (...said: string[]) => said.map((answer) => ({ answer }))
  // The square spans 440 to 840 of 1280 and so stands in the middle, and half of its 400 × 400 is
  // 80,000. Each answer below shades that much, for instance two strips of 100 × 400.
  const square = [text('Shade one half', 60, 64), box([440, 220, 400, 400], '#ffffff')]
  const shade = (color: string, ...parts: number[][]) => [
    { jsonAnswer: card([...square, ...parts.map((part) => box(part, color))]) },
  ]
  return [
    {
      kind: 'multiple',
      card: card([text('Which is one half?', 150, 88), text('A: 1/4 &emsp; B: 2/4 &emsp; C: 3/4', 380, 72)]),
      options,
      answers: [1, 1, 0, 1, 2].map(choose),
      place: { left: 0, top: 0 },
    },
    {
      kind: 'word-seed',
      card: card([text('What can you cut into quarters?', 280, 72)]),
      answers: [
        words('Pizza', 'Apple'),
        words('pizza', 'An hour'),
        words('Cake', 'apple'),
        words('Pizza'),
        words('Paper'),
      ],
      place: { left: 800, top: 0 },
    },
    {
      kind: 'creative',
      card: card(square),
      answers: [
        shade(BLUE, [440, 220, 200, 400]),
        shade(ORANGE, [440, 420, 400, 200]),
        shade(GREEN, [440, 220, 200, 200], [640, 420, 200, 200]),
        shade(BLUE, [440, 220, 100, 400], [640, 220, 100, 400]),
      ],
      place: { left: -850, top: 0 },
    },
  ]
}

function card(components: NewComponent[]): NewCard {
  // Ordinals count from 1 in the order of the list, so in a drawing the caption has 1, the square
  // 2 and the shaded parts 3 and up.
  const stacked = components.map((component, index) => ({ ...component, ordinal: index + 1 }))
  return openCard({
    type: 'TEACHER',
    visible: true,
    styles: { ...SIZE, backgroundColor: '#ffffff' },
    components: stacked,
  })
}

function text(words: string, top: number, size: number): NewComponent {
  const content = `<p style="text-align: center;"><span style="font-size: ${size}px; color: ${NAVY};">${words}</span></p>`
  return { type: 'text', styles: { left: 40, top, width: 1200, height: 2 * size }, blob: { content } }
}

function box([left, top, width, height]: number[], fill: string): NewComponent {
  return {
    type: 'shape',
    styles: { left, top, width, height, fill, stroke: NAVY, strokeWidth: 6 },
    blob: { url: 'rect' },
  }
}
