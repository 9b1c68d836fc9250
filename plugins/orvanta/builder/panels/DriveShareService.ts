import { RestClient } from '#foundation/rest/RestClient.ts'

export interface SharingState {
  /** Where colleagues open the lesson. */
  url: string
  openCollaboration: boolean
  protectedObject: boolean
}

/** Shares a lesson with colleagues by its address. Each takes the lesson's id, or that of its entry in the drive. */
export const DriveShareService = {
  getShareUrl: (id: string) => send('POST', '/drive/item/share/crud/get', id),
  startSharingUrl: (id: string) => send('POST', '/drive/item/share/crud', id),
  stopSharingUrl: (id: string) => send('POST', '/drive/item/unshare/crud', id),
  unprotectLesson: (id: string) => send('PUT', '/drive/item/set/unprotected', id),
}

function send(method: string, url: string, id: string): Promise<SharingState> {
  return RestClient.handle({ method, url, data: JSON.stringify({ id }) })
}
