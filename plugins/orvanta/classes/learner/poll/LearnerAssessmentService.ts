import { observable, runInAction } from 'mobx'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { type Sitting, type SittingSetting, sitAtSchool } from '../assessment/Sitting.ts'
import { sitAtScriboraq } from '../assessment/sitAtScriboraq.ts'
import type { LearnerChannelService, LearnerResponse } from '../session/LearnerChannelService.ts'
import type { Version } from './addVersion.ts'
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
  private sitting: Sitting | undefined
  private saveFlag: ((questionId: string | number, isFlagged: boolean) => void) | undefined

  init({ communicator, questionMode }: QuestionSetting): void {
    this.questionMode = questionMode
    this.outbox.communicator = communicator
  }

  /** Resolves when the school has stored the poll's answer, however long that takes. Rejects with a refusal's key. */
  submitResponse(response: LearnerResponse, overBus = true, versions?: readonly Version[]): Promise<void> {
    return this.outbox.send(response, overBus, versions)
  }

  /** Resolves when nothing is on its way any more. */
  handedIn(): Promise<unknown> {
    return this.outbox.settled
  }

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

  cleanup(): void {
    this.questionMode = undefined
  }
}

export const LearnerAssessmentService = new LearnerQuestions()
