/*
 * Fetches what the item analysis shows, in three steps that build on each other: the assessments
 * given to a class, the questions of one of them by its token, and the answers to one question.
 * Each reply is extended with what the views need, such as formatted dates, a type label or plain
 * text, and the server's own fields are kept, except that an answer's text is replaced.
 */
import { type ACTIVITY_TYPE, QUESTION_ACTIVITY_TYPES } from '#assessment/model/QUESTION_ACTIVITY_TYPES.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { readAllPages } from '#foundation/rest/readAllPages.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import type { AnswerCount, DeliveredAssessment, ItemDetails, ItemSummary } from '#tenant-server/contract/reports.ts'
import type { Entry, Span } from '../model/ReportFilters.ts'
import { itemAnalysisSummarySchema } from '../model/reportSchemas.ts'
import { rangeQuery } from './rangeQuery.ts'

export interface ListedAssessment extends DeliveredAssessment {
  deliveredDateString: string
  deliveredTimeString: string
}

export interface ListedItem extends ItemSummary {
  typeLabel: keyof typeof ACTIVITY_TYPE
}

export interface PlainAnswer extends AnswerCount {
  /** The rich text of an option with a formula, which plain text can't show. */
  withFormula?: string
}

export interface QuestionDetails extends ItemDetails {
  answers: PlainAnswer[]
}

export const ItemAnalysisReportService = {
  async getAssessments(range: Span, section: Entry): Promise<ListedAssessment[]> {
    const url = `/report/class/${section.id}/deliveredAssessmentSummary`
    // The pageNumber is added for each request below, and readAllPages puts the pages together, so
    // a class with more than 100 assessments gets its full list.
    const query = { ...rangeQuery(range), sortField: '', sortDirection: '', pageSize: 100 }
    const delivered = await readAllPages((pageNumber) =>
      RestClient.get<DeliveredAssessment[]>({ url, data: { ...query, pageNumber } }, true),
    )
    return delivered.map((assessment) => ({
      ...assessment,
      deliveredDateString: DateFormatter.format(assessment.deliveredDate, 'SHORT_DATE'),
      deliveredTimeString: DateFormatter.format(assessment.deliveredDate, 'HOUR'),
    }))
  },

  async getAssessmentQuestions({ assessmentToken }: DeliveredAssessment): Promise<{ items: ListedItem[] }> {
    const url = `/report/itemAnalysis/assessment/${assessmentToken}/summary`
    const { items } = await RestClient.get<{ items: ItemSummary[] }>({ url, schema: [itemAnalysisSummarySchema] })
    // A type without an activity type of its own is labelled as TRUE_FALSE, so typeLabel is always
    // set.
    const labelOf = (type: string) => QUESTION_ACTIVITY_TYPES.getActivityType(type) ?? 'TRUE_FALSE'
    return { items: items.map((item) => ({ ...item, typeLabel: labelOf(item.type) })) }
  },

  async getQuestionDetails(assessmentToken: string, questionId: string): Promise<QuestionDetails> {
    const url = `/report/itemAnalysis/assessment/${assessmentToken}/activity/${questionId}/details`
    const details = await RestClient.get<ItemDetails>({ url })
    return { ...details, answers: details.answers.map(toPlainAnswer) }
  },
}

/**
 * Tells from the parsed answer whether it has a formula, and only then keeps the rich text beside
 * the plain one. The test needs the answer as it came, since the plain text has lost the markup.
 * In the result, answer must follow the spread row, or the rich text would overwrite the plain
 * one.
 */
function toPlainAnswer(row: AnswerCount): PlainAnswer {
  const withFormula = TextUtils.hasEmbeddedMath(parseHtml(row.answer)) ? row.answer : undefined
  return { ...row, answer: TextUtils.getPlainText(row.answer), withFormula }
}
