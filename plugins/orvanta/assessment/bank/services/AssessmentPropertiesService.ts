/*
 * Wraps the assessment and passage controllers so that callers get the bare data instead of the
 * answer around it. Reads go straight through; a save first trims the question and strips its
 * temporary ids.
 */
import { trimQuestion } from '#question-types/rules/trimQuestion.ts'
import type { Passage, Question } from '../../model/Question.ts'
import { isTempId, newTempId } from '../../model/tempIds.ts'
import { withoutTempIds } from '../../questions/withoutTempIds.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import { PassageController } from '../../services/PassageController.ts'
import type { Answer } from '../../services/sendRequest.ts'

/**
 * A rejected request rejects here too, since nothing is caught.
 */
const dataOf = async <Data>(answer: Answer<Data>) => (await answer).data

/** Single questions and passages, as the bank's panels read and store them. */
export const AssessmentPropertiesService = {
  getQuestionProperties: ({ id }: { id: string }) => dataOf(AssessmentController.fullyLoadedQuestion(id)),

  getNewQuestionProps: (): Question => ({ id: newTempId(), activityOptions: [] }),

  getAssessmentPassagesByItemBankIds: (bankId: string) => dataOf(PassageController.listBankPassages(bankId)),

  getAssessmentPassage: (id: string) => dataOf(PassageController.getPassage(id)),

  // A bank id wins over an assessment id; an empty bank id counts as none.
  getAssessmentPassages: (assessmentId = '', bankId?: string): Promise<Passage[]> =>
    dataOf(bankId ? PassageController.listBankPassages(bankId) : PassageController.fullyLoadedPassage(assessmentId)),

  getAssessmentProperties: (id: string) => dataOf(AssessmentController.fullyLoadedAssessment(id)),

  /** A new question that is sent again, because the answer was lost, is stored once. */
  saveProperties(question: Question): Promise<Question> {
    // Taken from the question as it was passed in, because the temporary ids are stripped from
    // what is sent. A question with a stored id gets no `draftId`.
    const draftId = isTempId(question.id) ? question.id : undefined
    return dataOf(AssessmentController.saveActivity({ ...withoutTempIds(trimQuestion(question)), draftId }))
  },
}
