/*
 * Reads, saves and deletes passages through the shared `sendRequest`, except that an assessment's
 * passages have a shell call of their own while a local file is open.
 */
import type { Passage } from '../model/Question.ts'
import { type Answer, config, sendRequest, shellService } from './sendRequest.ts'

/** The reading passages of an assessment or an item bank. */
export const PassageController = {
  async fullyLoadedPassage(assessmentId: string): Answer<Passage[]> {
    // The shell's result is not wrapped here, so it must already hold `data`; `Object` turns a
    // null result into an empty object.
    if (config.isLocalApp) return Object(await shellService().getPassages(assessmentId))
    return sendRequest(`passage?${new URLSearchParams({ assessmentId })}`, undefined, 'GET')
  },

  listBankPassages: (activityBankId: string) =>
    sendRequest<Passage[]>(`passage?${new URLSearchParams({ activityBankId })}`, undefined, 'GET'),

  // Encoded, so that a slash in the id cannot split the path.
  getPassage: (id: string) => sendRequest<Passage>(`passage/${encodeURIComponent(id)}`, undefined, 'GET'),

  deletePassage: (body: { passageId: string; lastUpdatedOn?: number }) => sendRequest('passage/delete', body),

  /** A new passage has no id. */
  savePassage: ({ id, draftId, title, passageText, assessmentId, activityBankId, lastUpdatedOn }: Partial<Passage>) =>
    sendRequest<Passage>('passage/save', {
      id,
      draftId,
      title,
      passageText,
      assessmentId,
      activityBankId,
      lastUpdatedOn,
    }),
}
