import { Observable } from '#foundation/events/Observable.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { QuestionResponse } from '../../session/sessionRecords.ts'
import type { PollRecord } from './PollRecord.ts'

/** What a teacher reads of polls at the school. Lists have the latest first. */
export class PollLookups extends Observable {
  /** With each student's latest answer. */
  findPollById(pollId: string): Promise<PollRecord> {
    return ask('lessonSession/findPollById', { pollId, latestResponsesOnly: true })
  }

  /** Long drawings are left out: each is read by itself once it is looked at. */
  findPollByIdAll(pollId: string): Promise<PollRecord> {
    return ask('lessonSession/findPollById', { pollId, latestResponsesOnly: false, shortDrawingsOnly: true })
  }

  /** Without a lesson, the polls of the running session. */
  findPollsByLesson(lessonId?: string, sectionId?: string, withCards = false): Promise<PollRecord[]> {
    return ask('poll/findPollsByLesson', { lessonId, sectionId, withCards })
  }

  findPollsBySession(sessionTrackerId: string, withCards = false): Promise<PollRecord[]> {
    return ask('poll/findPollsBySession', { sessionTrackerId, withCards })
  }

  findPollResponse(id: string, activityTypeId?: string, shortDrawingsOnly?: boolean): Promise<QuestionResponse> {
    return ask('poll/findPollResponse', { id, activityTypeId, shortDrawingsOnly })
  }

  getPollResponses(pollId: string, latestResponsesOnly = false): Promise<QuestionResponse[]> {
    return ask('poll/getPollResponses', { pollId, latestResponsesOnly, shortDrawingsOnly: true })
  }

  async getPollCountForSession(sessionTrackerId: string): Promise<number> {
    return (await ask<{ count: number }>('poll/getPollCountForSession', { sessionTrackerId })).count
  }

  async getAssessmentCountForLesson(lessonId: string, sectionId: string): Promise<number> {
    return (await ask<{ count: number }>('poll/getAssessmentCountForLesson', { lessonId, sectionId })).count
  }
}

export async function ask<Data>(path: string, body: object): Promise<Data> {
  return (await FetchClient.post<Data>(path, body)).data!
}
