/*
 * Fills the demo school with one assessment of three sections and with two questions on a card of
 * a lesson. Sample questions are reworded by asked and choice, then passed through read, which
 * prepares them and lays shared fields such as a passage or level over them. The assessment's
 * content is stored through storeContent, while the lesson's questions go through copyQuestions
 * and are then linked to the card. The teacher and the lesson have to be in the database
 * beforehand.
 */
import type { Passage, Question } from '#assessment/model/Question.ts'
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { isTeacherCard } from '#lesson/model/cardKinds.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { readLesson } from '../lessons/records.ts'
import { linkNewLesson } from './copyAssessment.ts'
import { copyQuestions } from './copyQuestions.ts'
import { readQuestion } from './readQuestion.ts'
import { insertSection, writeAssessment } from './records.ts'
import { createAssessment } from './saveAssessment.ts'
import { storeContent } from './storeContent.ts'

/**
 * In milliseconds, 86,400,000. The assessment is dated two days before the school's `now` and the
 * lesson's questions one day before.
 */
const DAY = 24 * 60 * 60_000

const WHALES: Passage = {
  id: '',
  title: 'Giants of the sea',
  passageText:
    '<p>Whales live in the sea, but they are not fish. They breathe air through a blowhole, and their young drink milk.</p>' +
    '<p>The blue whale is the largest animal that has ever lived. Yet it feeds on krill, which are smaller than a finger.</p>',
}

/** The teacher's assessment with every type of question, and two questions for a card of her lesson. */
export function addDemoAssessments({ db, now, teacherId }: DemoSchool): void {
  const teacher = { db, now: now - 2 * DAY, user: findUser(db, teacherId)!, newId: generateHouseId }
  const open = createAssessment(teacher, {
    title: 'Nature and numbers',
    description: 'A short reading, some numbers in two levels, and one question of every other type.',
    tags: 'nature,number',
    allowSkipQuestion: true,
    showSummaryOnAssessmentCompletion: true,
  })
  const reading = [
    SAMPLES.choice,
    asked(SAMPLES.trueFalse, 'Whales breathe air.'),
    choice('What does the blue whale eat?', ['Seals', 'Seaweed', '*Krill']),
  ]
  // The first level sets the threshold below, and the second is given to the math question.
  const [first, second] = QUESTION_LEVELS
  // The comparison turns into a number: the first level gets 1 correct answer for the next level,
  // and the others get 0.
  const levels = QUESTION_LEVELS.map((level) => ({
    id: level.id,
    level,
    correctAnswersForNextLevel: +(level === first),
  }))
  const { sort, short, essay, matrix, match, typedBlanks, draggedLabels, scale, creative } = SAMPLES
  storeContent(teacher, open, {
    sections: [
      { settings: { title: 'Reading' }, questions: read(reading, { passage: WHALES }) },
      {
        settings: { title: 'Numbers', leveled: true, levels },
        questions: [...read([SAMPLES.several, SAMPLES.number]), ...read([SAMPLES.math], { level: second })],
      },
      {
        settings: { title: 'The world around us' },
        questions: read([
          sort,
          short,
          { ...essay, maxLength: 0 },
          matrix,
          match,
          typedBlanks,
          draggedLabels,
          scale,
          creative,
        ]),
      },
    ],
  })
  addLessonQuestions({ ...teacher, now: now - DAY })
}

function addLessonQuestions(teacher: Actor): void {
  const { db, newId } = teacher
  const [entry] = selectEntries(db, "entry.object_type = 'LESSON' AND entry.name = 'Fractions'")
  const card = entry && readLesson(db, entry.objectId)?.cards.findLast(isTeacherCard)
  // Without that lesson, or a teacher card in it, the lesson part is left out and the assessment
  // stored before remains.
  if (!entry || !card) return
  const assessmentId = newId()
  writeAssessment(db, { id: assessmentId, lessonId: entry.objectId, content: {} })
  const content = { title: 'Compared with one half', showFeedback: true }
  // The section keeps the card's id, which linkNewLesson later compares with the lesson's cards to
  // find where the section belongs.
  const section = insertSection(db, { id: newId(), assessmentId, cardId: card.id, content })
  const questions = [
    choice('Which fraction is greater than one half?', ['1/3', '*3/5', '2/6']),
    asked(SAMPLES.trueFalse, 'Four eighths are as much as one half.'),
  ]
  copyQuestions(teacher, read(questions), { entry, assessmentId, assessmentSectionId: section.id })
  // Comes last because it writes the ids of the assessment and section into the lesson, and both
  // are stored by now.
  linkNewLesson(teacher, entry, { id: assessmentId, sections: [section] })
}

/**
 * The fields in `more` are spread last, so they replace what readQuestion returns: the three
 * reading questions all get the same passage this way.
 */
export function read(questions: Question[], more: Partial<Question> = {}): Question[] {
  return questions.map((question) => ({ ...readQuestion(question, question.id, generateHouseId), ...more }))
}

/**
 * Builds a new object, so the shared sample keeps its own instructions for its other uses.
 */
export const asked = (question: Question, text: string): Question => ({ ...question, instructions: `<p>${text}</p>` })

/** "*" marks the key. */
export function choice(text: string, options: string[]): Question {
  // Given '1/3', '*3/5', '2/6', the second option becomes '3/5' with correct true, the others are
  // false, and they are numbered 1 to 3.
  const activityOptions = options.map((option, index) => ({
    id: '',
    optionText: option.replace('*', ''),
    correct: option.startsWith('*'),
    displaySeqNumber: index + 1,
  }))
  // Everything but the instructions and options, the question type included, comes from the choice
  // sample.
  return { ...asked(SAMPLES.choice, text), activityOptions }
}
