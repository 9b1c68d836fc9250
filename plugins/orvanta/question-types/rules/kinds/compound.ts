/*
 * Holds the rules of the types made of parts: choice matrix, match list, image with markers and
 * text with blanks. In the first two all rows share one list of responses, so whatever changes
 * that list has to change it alike in every row. In the other two each slot has its own options,
 * and the kind of slot (dropdown, typed or dragged) decides how they are checked, arranged, shown
 * and judged. A question must be arranged before its student copy is made, as arranging puts
 * dragged labels where slotsForStudent looks for them. Verdicts of single parts are joined in
 * judgeParts.
 */
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { type Answer, chosenIds, InvalidAnswer, type PartAnswer, partOf, requireKnownIds } from '../Answer.ts'
import { readBlanks, replaceBlanks, withBlankSpans, withBlanksOf, writeBlank } from '../blanks.ts'
import { type Fault, faultIf, keyFaults, optionFaults, textFaults } from '../Fault.ts'
import { imageOf, moveMarker, spotOf } from '../markers.ts'
import { fillOptions, markOnly, optionsOf, spareOptions, withOptions, withoutSpareOptions } from '../options.ts'
import { hasContent, plainText } from '../plainText.ts'
import { addRow, mapRows, matchOf, repeatResponses, repeatsMatches, responsesOf, rowsOf, withRows } from '../rows.ts'
import { toChoices } from '../StudentQuestion.ts'
import { isSameText } from '../shortTexts.ts'
import { convertActivities, labelsOf, markSlot, slotKindOf, slotType, withSlots } from '../slots.ts'
import type { Signs } from '../typedAnswers.ts'
import { CHOICES, isSameChoice, readChoice, wantsRandomOptions } from './choices.ts'
import type { Judgement, TypeRules } from './TypeRules.ts'
import { ACCEPTED, judgeTyped } from './written.ts'

export const choiceMatrix: TypeRules = {
  isCompound: true,
  // Rows of a matrix have exactly two responses: further ones are cut off, missing ones filled in.
  fit: (question) => fitRows(question, { least: 2, most: 2 }),
  faults: (question) => rowFaults(question, 1, 'noKey'),
  arrange: arrangeRows,
  toStudent: (question) => ({
    activities: rowsOf(question).map((row, index) => ({
      id: row.id,
      sortSeq: index + 1,
      instructions: row.instructions,
      activityOptions: toChoices(optionsOf(row)),
    })),
  }),
  // One answered row is enough here, while the other compound types want all. A row left open is
  // judged as wrong.
  isSendable: (_, { answers = [] }) => answers.some(isGiven),
  judge: (question, answer) => judgeParts(question, answer, judgePick),
}

export const matchList: TypeRules = {
  ...choiceMatrix,
  fit(question) {
    const fitted = fitRows(question, { least: 2, most: Number.POSITIVE_INFINITY })
    if (rowsOf(question).length > 0) return fitted
    // Only a question that came without rows gets its responses shuffled by default. One with rows
    // keeps its own setting.
    return { ...mapRows(fitted, markOnly), metadata: { ...question.metadata, randomOptions: true } }
  },
  faults: (question) => rowFaults(question, 2, 'noMatch'),
  trim(question) {
    const responses = sharedResponses(question)
    const spare = spareOptions(responses, CHOICES)
    return mapRows(question, (row) => {
      // Spare responses are found once, in the shared list, and leave each row by their place.
      // Rows would no longer line up if each dropped its own.
      const kept = optionsOf(row).filter((_, index) => !spare.includes(responses[index]!))
      return spare.length > 0 ? withOptions(row, kept) : row
    })
  },
  toStudent: (question) => ({ ...choiceMatrix.toStudent?.(question), keepsResponses: repeatsMatches(question) }),
  isSendable: hasAllParts,
}

export const labelImage: TypeRules = {
  isCompound: true,
  fit(question) {
    const slots = rowsOf(question).slice(0, MAX_OPTIONS)
    const fitted = fitSlots(withSlots(question, slots))
    // Each spot is read from the slot as it was before fitting, and written to the marker of the
    // same index.
    return slots.reduce((placed, slot, index) => moveMarker(placed, index, spotOf(slot, index)), fitted)
  },
  faults(question) {
    // Without a picture this is the only fault told; markers and their labels aren't looked at.
    if (!imageOf(question)) return faultIf(true, 'noImage')
    return [...faultIf(rowsOf(question).length === 0, 'noMarker'), ...slotFaults(question)]
  },
  trim: trimSlots,
  arrange: arrangeSlots,
  // Of the question's metadata only the picture is passed on.
  toStudent: (question) => ({
    ...slotsForStudent(question),
    metadata: { styles: { backgroundImage: question.metadata?.styles?.backgroundImage } },
  }),
  isSendable: hasAllParts,
  judge: judgeSlots,
}

export const fillBlank: TypeRules = {
  isCompound: true,
  fit(question) {
    // The older form is the item bank's own, and stays until the builder changes its text.
    const isOlder = question.metadata?.clozeText && readBlanks(question.instructions).length === 0
    return fitSlots(isOlder ? question : withBlanksOf(question, withBlankSpans(question).instructions ?? ''))
  },
  faults(question) {
    const shown = withBlankSpans(question)
    if (readBlanks(shown.instructions).length > 0) return slotFaults(question)
    return faultIf(true, hasContent(shown.instructions) ? 'noBlank' : 'noText')
  },
  trim: trimSlots,
  arrange: (question, random) => arrangeSlots(withBlankSpans(question), random),
  // Each blank is written anew from its index. One that has none gets 0.
  toStudent: (question) => ({
    ...slotsForStudent(question),
    instructions: replaceBlanks(question.instructions ?? '', ({ index = 0 }) => writeBlank('', index)),
  }),
  isSendable: hasAllParts,
  judge: judgeSlots,
}

/** At least two rows, all with the same responses and with one correct response at most. */
function fitRows(question: Question, responses: { least: number; most: number }): Question {
  let filled = question
  while (rowsOf(filled).length < 2) filled = addRow(filled)
  const rows = rowsOf(filled).map((row) => {
    // The match is looked up after the cut. If a matrix row had its third response marked, that
    // response is gone and the row ends without a key, which rowFaults then reports.
    const kept = withOptions(row, optionsOf(row).slice(0, responses.most))
    return { ...markOnly(fillOptions(kept, responses.least), matchOf(kept)), activityType: slotType('DROPDOWN') }
  })
  // Gives all rows the same responses, which sharedResponses, trim and arrangeRows rely on when
  // they go by index.
  return repeatResponses(withRows(question, rows))
}

/**
 * The shared responses are checked once, as if they were the question's own options, so that a bad
 * one isn't reported again for each row.
 */
function rowFaults(question: Question, leastRows: number, unmarked: 'noKey' | 'noMatch'): Fault[] {
  const rows = rowsOf(question)
  return [
    ...textFaults(question),
    ...faultIf(rows.length < leastRows, 'tooFewRows'),
    ...optionFaults({ ...question, activityOptions: sharedResponses(question) }, CHOICES),
    ...rows.flatMap((row, index) => [...textFaults(row, index), ...faultIf(matchOf(row) < 0, unmarked, index)]),
  ]
}

/** Each is marked that is any row's match. */
function sharedResponses(question: Question): QuestionOption[] {
  // With three responses and rows that match the first and the last, indexes 0 and 2 are marked. A
  // row without a match gives a negative index, which marks nothing.
  const matches = rowsOf(question).map(matchOf)
  return responsesOf(question).map((response, index) => ({ ...response, correct: matches.includes(index) }))
}

function arrangeRows(question: Question, random: Random): Question {
  const places = responsesOf(question).map((_, index) => index)
  // One order is drawn for all rows. With [2, 0, 1] each row lists its third, first and second
  // response, marks included, so the columns still agree.
  const order = wantsRandomOptions(question) ? shuffleArray(places, random) : places
  const rows = rowsOf(question).map((row) => {
    const options = order.flatMap((place) => optionsOf(row)[place] ?? [])
    return withOptions(row, options)
  })
  return withRows(question, question.metadata?.randomActivities ? shuffleArray(rows, random) : rows)
}

function fitSlots(question: Question): Question {
  const kind = slotKindOf(question)
  return mapRows(question, (slot) => {
    // It was a row of another type, of whose responses one is right.
    const wasChosen = kind === 'SHORT_TEXT' && slot.activityType?.id === slotType('DROPDOWN').id
    // Slots that need no conversion give an empty list here, and the default takes the slot as it
    // is.
    const [typed = slot] = wasChosen ? convertActivities(question.answerOptionCode?.id, [slot]) : []
    return { ...markSlot(fillOptions(typed, 1), kind), activityType: slotType(kind) }
  })
}

function slotFaults(question: Question): Fault[] {
  const kind = slotKindOf(question)
  return rowsOf(question).flatMap((slot, row) => {
    // A dropdown needs choices and a key. Typed slots have all their accepted answers checked,
    // dragged ones just the first option, which is their label.
    if (kind === 'DROPDOWN') return [...optionFaults(slot, CHOICES, row), ...keyFaults(slot, row)]
    return optionFaults(kind === 'SHORT_TEXT' ? slot : withOptions(slot, optionsOf(slot).slice(0, 1)), ACCEPTED, row)
  })
}

/** A label that is dragged is the first option alone, whatever other kinds have left behind it. */
function trimSlots(question: Question): Question {
  const kind = slotKindOf(question)
  if (kind === 'DRAG_AND_DROP') return question
  return mapRows(question, (slot) => withoutSpareOptions(slot, kind === 'DROPDOWN' ? CHOICES : ACCEPTED))
}

/** Labels are put into one pool, which becomes the options of the question itself. */
function arrangeSlots(question: Question, random: Random): Question {
  const kind = slotKindOf(question)
  if (kind === 'DRAG_AND_DROP') return withOptions(question, shuffleArray(labelsOf(question), random))
  if (kind === 'SHORT_TEXT') return question
  // Choices of a dropdown are shuffled within their own slot, whether or not the question asks for
  // random options.
  return mapRows(question, (slot) => withOptions(slot, shuffleArray(optionsOf(slot), random)))
}

function slotsForStudent(question: Question) {
  const kind = slotKindOf(question)
  const choices = (slot: Question) => toChoices(optionsOf(slot).filter(({ optionText }) => hasContent(optionText)))
  // Typed slots go out without options, since those are the accepted answers. Dragged labels are
  // listed once, on the question, and not in their slots.
  return {
    answerOptionCode: { id: question.answerOptionCode?.id ?? '' },
    activityOptions: kind === 'DRAG_AND_DROP' ? toChoices(optionsOf(question)) : [],
    activities: rowsOf(question).map((slot, sortSeq) => {
      const { left, top } = slot.metadata?.styles ?? {}
      const activityOptions = kind === 'DROPDOWN' ? choices(slot) : []
      // A position is passed on only when both coordinates are there.
      return { id: slot.id, sortSeq, activityOptions, ...(left && top && { metadata: { styles: { left, top } } }) }
    }),
  }
}

function hasAllParts(question: Question, answer: Answer): boolean {
  return rowsOf(question).every(({ id }) => isGiven(partOf(answer, id)))
}

function isGiven(part?: PartAnswer): boolean {
  // Typed text that is nothing but spaces doesn't count as given.
  return chosenIds(part).length > 0 || Boolean(part?.answer?.trim())
}

function judgeSlots(question: Question, answer: Answer, signs: Signs): Judgement | undefined {
  const kind = slotKindOf(question)
  if (kind === 'DROPDOWN') return judgeParts(question, answer, judgePick)
  if (kind === 'SHORT_TEXT') {
    // Where words are typed there are no options to choose.
    requireKnownIds(answer.answers?.flatMap(chosenIds) ?? [], [])
    return judgeParts(question, answer, (slot, part) =>
      judgeTyped(markSlot(slot, kind), part?.answer, signs, isSameText),
    )
  }
  const labels = labelsOf(question)
  // A label may come from any slot of the pool, so ids are checked against all labels and not per
  // slot.
  requireKnownIds(answer.answers?.flatMap(chosenIds) ?? [], labels)
  return judgeParts(question, answer, (slot, part) => {
    const [own] = optionsOf(slot)
    const placed = labels.find(({ id }) => id === onlyOne(chosenIds(part)))
    // A slot whose label has no content has no key, which leaves the whole question unjudged.
    if (!own || !hasContent(own.optionText)) return undefined
    const words = plainText(own.optionText)
    // Two labels that both read "oak" may stand in each other's slots. A label without plain text
    // is right only in its own slot.
    return verdict(slot, placed === own || (words !== '' && plainText(placed?.optionText) === words), chosenIds(part))
  })
}

function judgePick(row: Question, part?: PartAnswer): Judgement | undefined {
  const chosen = readChoice(row, part)
  const pickedId = onlyOne(chosen)
  const picked = optionsOf(row).find(({ id }) => id === pickedId)
  const keys = optionsOf(row).filter(({ correct }) => correct)
  // If several responses are marked, picking one of them is enough, unlike in judgeChoice, which
  // wants the whole set.
  const isRight = keys.some((key) => isSameChoice(key, picked))
  return keys.length > 0 ? verdict(row, isRight, chosen) : undefined
}

/** A single part without a key leaves the whole question to the teacher. */
function judgeParts(
  question: Question,
  answer: Answer,
  judge: (row: Question, part?: PartAnswer) => Judgement | undefined,
): Judgement | undefined {
  const rows = rowsOf(question)
  // Answers to rows that the question doesn't have are refused before anything is judged.
  requireKnownIds(answer.answers?.map(({ activityId }) => activityId) ?? [], rows)
  const judged = rows.flatMap((row) => judge(row, partOf(answer, row.id)) ?? [])
  // With three rows of which one has no key, two verdicts are left and the question stays
  // unjudged. A question without rows needs the first check, as 0 < 0 is false and grade would
  // divide by zero parts.
  if (judged.length === 0 || judged.length < rows.length) return undefined
  return { parts: judged.flatMap(({ parts }) => parts), optionIds: judged.flatMap(({ optionIds }) => optionIds) }
}

function onlyOne(ids: string[]): string | undefined {
  // Several ids are refused instead of judged as wrong, so no answer can cover a row by naming all
  // its options.
  if (ids.length > 1) throw new InvalidAnswer('The answer names several options for one row or slot.')
  return ids[0]
}

function verdict({ id }: Question, isRight: boolean, optionIds: string[]): Judgement {
  return { parts: [{ activityId: id, isRight }], optionIds }
}
