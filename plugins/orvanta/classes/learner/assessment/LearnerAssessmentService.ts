import { observable, runInAction } from 'mobx'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { type Sitting, type SittingSetting, sitAtSchool } from '../assessment/Sitting.ts'
import { sitAtScriboraq } from '../assessment/sitAtScriboraq.ts'

/** What a learner's page keeps of an assessment's questions, and the way of their answers. */
class LearnerQuestions {
  private readonly flagged = observable.set<string | number>()
  private sitting: Sitting | undefined
  private saveFlag: ((questionId: string | number, isFlagged: boolean) => void) | undefined

  /** The way of one assessment's questions and answers. It still carries a last answer after its view has gone. */
  openAssessment(setting: SittingSetting): Sitting {
    const sit = setting.sourceSystem === CONSTANTS.COLLAB.SOURCE.SCRIBORAQ ? sitAtScriboraq : sitAtSchool
    this.sitting = sit(setting)
    return this.sitting
  }

  closeAssessment(sitting: Sitting): void {
    if (sitting === this.sitting) this.keepFlags([])
  }

  /** Takes the bookmarks that the school has kept, and from now on tells `save` of each change. */
  keepFlags(questionIds: readonly string[], save?: typeof this.saveFlag): void {
    this.saveFlag = save
    runInAction(() => this.flagged.replace([...questionIds]))
  }

  handleFlagQuestion(questionId: string | number): void {
    runInAction(() => this.flagged.delete(questionId) || this.flagged.add(questionId))
    this.saveFlag?.(questionId, this.flagged.has(questionId))
  }

  isQuestionFlagged(questionId: string | number): boolean {
    return this.flagged.has(questionId)
  }

  getFlaggedQuestionsCount(): number {
    return this.flagged.size
  }
}

export const LearnerAssessmentService = new LearnerQuestions()
