import { observable, runInAction } from 'mobx'
import type { LearnerChannelService, LearnerResponse } from '../session/LearnerChannelService.ts'
import { PollOutbox } from './PollOutbox.ts'

export interface QuestionSetting {
  communicator: LearnerChannelService
  questionMode: string
}

/** What a learner's page keeps of the questions that it shows, and the way of the answers. */
class LearnerQuestions {
  questionMode: string | undefined
  /** It outlives a poll's view: an answer still goes out when the teacher sends a card meanwhile. */
  private readonly outbox = new PollOutbox()
  private readonly flagged = observable.set<string | number>()

  init({ communicator, questionMode }: QuestionSetting): void {
    this.questionMode = questionMode
    this.outbox.communicator = communicator
  }

  /** Resolves when the school has stored the poll's answer, however long that takes. Rejects with a refusal's key. */
  submitResponse(response: LearnerResponse, overBus = true): Promise<void> {
    return this.outbox.send(response, overBus)
  }

  handleFlagQuestion(questionId: string | number): void {
    runInAction(() => this.flagged.delete(questionId) || this.flagged.add(questionId))
  }

  isQuestionFlagged(questionId: string | number): boolean {
    return this.flagged.has(questionId)
  }

  getFlaggedQuestionsCount(): number {
    return this.flagged.size
  }

  cleanup(): void {
    this.questionMode = undefined
    runInAction(() => this.flagged.clear())
  }
}

export const LearnerAssessmentService = new LearnerQuestions()
