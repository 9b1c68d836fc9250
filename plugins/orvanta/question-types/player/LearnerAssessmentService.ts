import { observable, runInAction } from 'mobx'

/** The questions that a learner has bookmarked in the assessment on their page. */
class Bookmarks {
  private readonly flagged = observable.set<string | number>()
  private saveFlag: ((questionId: string | number, isFlagged: boolean) => void) | undefined

  /** Takes the bookmarks that the school has kept, and from now on tells `save` of each change. */
  keepFlags(questionIds: readonly string[], save?: typeof this.saveFlag): void {
    this.saveFlag = save
    runInAction(() => this.flagged.replace([...questionIds]))
  }

  /** Unless another assessment has come to the page since. */
  dropFlags(save: typeof this.saveFlag): void {
    if (save === this.saveFlag) this.keepFlags([])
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

export const LearnerAssessmentService = new Bookmarks()
