import { taxonomyCategoriesSchema } from '#assessment/model/olderSchemas.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { QUESTION_FIELDS } from '#assessment/model/QuestionSchema.ts'
import { isTempId } from '#assessment/model/tempIds.ts'
import { changeIds } from '#assessment/questions/changeIds.ts'
import { filledSlots } from '#assessment/questions/taxonomySlots.ts'
import { build } from '#foundation/records/Schema.ts'
import { RefcodeTypeSchema, ResourceItemSchema } from '#foundation/records/SharedSchemas.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { cleanCard } from '../lessons/cleanTexts.ts'

const { subject, language, gradeLevels, educationLevels, learningStandardItems, tags } = ResourceItemSchema.config

const PartSchema = build({
  ...QUESTION_FIELDS,
  answerOptionCode: build(RefcodeTypeSchema.extend({ code: String })),
  taxonomyCategories: [taxonomyCategoriesSchema],
})

const WholeSchema = build(
  PartSchema.extend(
    { subject, language, gradeLevels, educationLevels, learningStandardItems, tags },
    { activities: [PartSchema] },
  ),
)

/**
 * What is kept of a question that a page or a file has sent: the fields of the record, cleaned. It may be unfinished.
 * Sub-questions and options keep their ids, and get one where they have none or the same as another.
 */
export function readQuestion(sent: object, id: string, newId: () => string): Question {
  return withOwnIds(cleanSentQuestion(sent), id, newId)
}

export function cleanSentQuestion(sent: object): Question {
  // The schema has given each field its kind.
  return cleanQuestion(WholeSchema.optimize(sent) as Partial<Question> as Question)
}

export function withOwnIds(question: Question, id: string, newId: () => string): Question {
  const grades = question.gradeLevels ?? question.educationLevels ?? []
  const used = new Set<string>()
  const keepId = (given?: string) => {
    const kept = given && !isTempId(given) && !used.has(given) ? given : newId()
    used.add(kept)
    return kept
  }
  return changeIds(
    {
      ...question,
      id,
      activityOptions: question.activityOptions ?? [],
      activities: question.activities?.map(withoutPlace) ?? [],
      gradeLevels: grades,
      educationLevels: grades,
      taxonomyCategories: filledSlots(question.taxonomyCategories),
    },
    keepId,
  )
}

/** A text without a tag stays as it is: some of these fields hold plain words or an address. */
export function cleanText<Text extends string | undefined>(text: Text): Text {
  return (text?.includes('<') ? cleanRichText(text) : text) as Text
}

function cleanQuestion(question: Question): Question {
  const { metadata } = question
  return {
    ...question,
    instructions: cleanText(question.instructions),
    correctAnswer: cleanText(question.correctAnswer),
    correctFeedback: cleanText(question.correctFeedback),
    incorrectFeedback: cleanText(question.incorrectFeedback),
    metadata: metadata && { ...metadata, clozeText: cleanText(metadata.clozeText) },
    activityOptions: question.activityOptions?.map(cleanOption),
    activities: question.activities?.map(cleanQuestion),
  }
}

function cleanOption(option: QuestionOption): QuestionOption {
  return {
    ...option,
    optionText: cleanText(option.optionText),
    feedback: cleanText(option.feedback),
    matchingContainerName: cleanText(option.matchingContainerName),
    cardJson: option.cardJson && cleanCardJson(option.cardJson),
  }
}

function cleanCardJson(json: string): string {
  try {
    return JSON.stringify(cleanCard(JSON.parse(json)))
  } catch {
    throw refusal(400, 'error.invalid.request').at('cardJson')
  }
}

/** A sub-question is wherever its question is, also after a move or in a copy. */
function withoutPlace(part: Question): Question {
  const {
    assessmentId: _,
    assessmentSectionId: __,
    activityBankId: ___,
    passage: ____,
    passageId: _____,
    ...own
  } = part
  return { ...own, activityOptions: own.activityOptions ?? [] }
}
