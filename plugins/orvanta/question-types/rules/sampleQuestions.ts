/*
 * Builds one small, complete question for each way of asking, so that tests share the same ids,
 * texts and keys. Plain questions come straight from sample; compound adds rows that are questions
 * themselves, and slotted adds slots for blanks and labels. The texts of the samples are part of
 * what tests check, so a changed word or order here changes their results.
 */
import type { QuestionTypeName } from '#assessment/model/Constants.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { ANSWER_OPTION_TYPES, QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { writeBlank } from './blanks.ts'
import { renumberOptions } from './options.ts'
import { markSlot, type SlotKind, slotType } from './slots.ts'

/** For tests: a finished question of each type. An option's id is its owner's id and its text; "*" marks the key. */
export const SAMPLES = {
  choice: sample('MULTIPLE_CHOICE', 'choice', 'Which is a mammal?', ['Shark', '*Whale', 'Trout']),
  several: sample('MULTIPLE_CHOICE', 'several', 'Which are even?', ['*2', '3', '*4']),
  trueFalse: sample('TRUE_FALSE', 'trueFalse', 'Ice floats.', ['*true', 'false', 'dontknow']),
  scale: sample('LIKERT_SCALE', 'scale', 'I like fractions.', ['Yes', 'Somewhat', 'No']),
  sort: sample('SORT', 'sort', 'From small to large', ['Ant', 'Cat', 'Horse', 'Whale']),
  short: typed(sample('SHORT_TEXT', 'short', 'The capital of Italy?', ['*Rome', '*Roma'])),
  math: typed(sample('MATH_FORMULA', 'math', 'Square x.', ['*x^2'])),
  number: typed(sample('NUMBER', 'number', 'Half of -5?', ['*-2.5'])),
  essay: { ...sample('LONG_TEXT', 'essay', 'Why do leaves fall?'), maxLength: 12 },
  creative: sample('CREATIVE_RESPONSE', 'creative', 'Draw a leaf.'),
  wordSeed: sample('WORD_SEED', 'wordSeed', 'Name an animal.'),
  matrix: compound('CHOICE_MATRIX', 'matrix', 'Animal or plant?', {
    Fern: ['Animal', '*Plant'],
    Frog: ['*Animal', 'Plant'],
    Moss: ['Animal', '*Plant'],
  }),
  match: compound('CHOICE_LISTS', 'match', 'Find the capitals.', {
    France: ['Oslo', '*Paris', 'Bern'],
    Norway: ['*Oslo', 'Paris', 'Bern'],
  }),
  typedBlanks: blanks('typedBlanks', 'SHORT_TEXT', [['cat', 'kitten'], ['sat'], ['mat']]),
  dropdownBlanks: blanks('dropdownBlanks', 'DROPDOWN', [
    ['*cat', 'cow'],
    ['*sat', 'sang'],
    ['*mat', 'moon'],
  ]),
  draggedBlanks: blanks('draggedBlanks', 'DRAG_AND_DROP', [['cat'], ['sat'], ['mat']]),
  typedLabels: labels('typedLabels', 'SHORT_TEXT', [['Sun'], ['Hill']]),
  dropdownLabels: labels('dropdownLabels', 'DROPDOWN', [
    ['*Sun', 'Moon'],
    ['*Hill', 'Lake'],
  ]),
  draggedLabels: labels('draggedLabels', 'DRAG_AND_DROP', [['Sun'], ['Hill']]),
} satisfies Record<string, Question>

/**
 * SAMPLES calls this and the other helpers while the module loads. That works because function
 * declarations are hoisted; as arrows in a const below it they would throw.
 */
function sample(type: QuestionTypeName, id: string, text: string, texts: string[] = []): Question {
  const activityType = { id: QUESTION_TYPES[type].id }
  return { id, activityType, instructions: `<p>${text}</p>`, score: 2, activityOptions: options(id, texts) }
}

function options(owner: string, texts: string[]): QuestionOption[] {
  const read = (text: string) => {
    const optionText = text.replace(/^\*/, '')
    // The star is the only sign of the key: "*Whale" of choice becomes the id choice/Whale with
    // correct set, as its text changed, and "Shark" stays as it is.
    return { id: `${owner}/${optionText}`, activityId: owner, optionText, correct: text !== optionText }
  }
  return renumberOptions(texts.map(read))
}

/** The first accepted answer earns 2 points, the second 1. */
function typed(question: Question): Question {
  // Points fall by one with each place, so Rome earns 2 and Roma 1; a third answer would earn 0.
  const activityOptions = question.activityOptions?.map((option, at) => ({ ...option, correctOptionScore: 2 - at }))
  return { ...question, activityOptions, scoringOptionCode: SCORING_OPTIONS.SCORED_PER_OPTION }
}

function compound(type: QuestionTypeName, id: string, text: string, rows: Record<string, string[]>): Question {
  // A row's name is its id and its text at once, so the options of Fern are Fern/Animal and
  // Fern/Plant.
  const activities = Object.entries(rows).map(([name, texts]) => sample('MULTIPLE_CHOICE', name, name, texts))
  return { ...sample(type, id, text), activities }
}

function slotted(question: Question, kind: SlotKind, slots: string[][]): Question {
  const activities = slots.map((texts, sortSeq) => {
    const id = `slot${sortSeq + 1}`
    // markSlot has the last word on the key, which is why only dropdowns need stars: typed slots
    // accept all their texts, kitten as well as cat, and dragged ones just their first.
    return markSlot({ id, sortSeq, activityType: slotType(kind), activityOptions: options(id, texts) }, kind)
  })
  return { ...question, answerOptionCode: { id: ANSWER_OPTION_TYPES[kind].id }, activities }
}

function blanks(id: string, kind: SlotKind, slots: string[][]): Question {
  // The sentence has three fixed blanks, numbered from 0, so the slots must come as three and in
  // the order cat, sat, mat.
  const text = `The ${writeBlank('cat', 0)} ${writeBlank('sat', 1)} on the ${writeBlank('mat', 2)}.`
  return slotted(sample('CLOZE', id, text), kind, slots)
}

function labels(id: string, kind: SlotKind, slots: string[][]): Question {
  const picture =
    '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300"><path d="M0 0h600v300H0z" fill="lightblue"/>' +
    '<circle cx="120" cy="75" r="50" fill="gold"/><path d="M150 300 420 120l180 180z" fill="seagreen"/></svg>'
  // Places on the picture of 600 by 300: 20% and 25% are 120 and 75, the middle of the sun, and
  // 70% and 75% are 420 and 225, within the hill.
  const spots = [
    { left: '20%', top: '25%' },
    { left: '70%', top: '75%' },
  ]
  const question = slotted(sample('LABEL_AN_IMAGE', id, 'Name what you see.'), kind, slots)
  // An unquoted url() can't hold blanks or quotes, so the picture is encoded. Parentheses would
  // stay as they are, so the drawing must have none.
  return {
    ...question,
    metadata: { styles: { backgroundImage: `url(data:image/svg+xml,${encodeURIComponent(picture)})` } },
    activities: question.activities?.map((slot, index) => ({ ...slot, metadata: { styles: spots[index] } })),
  }
}
