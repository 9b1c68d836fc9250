import { Observable } from '#foundation/events/Observable.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'

/** A request about badges, with its whole answer. */
export function askBadges<Data = unknown>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object) {
  return RestClient.handle<Data>({ method, url: `/badge/${path}`, data: body && JSON.stringify(body) }, true)
}

export const deleteBadgeTracker = (id: string) => askBadges('DELETE', `tracker/${id}`)

/** Tells that the window for awarding has given or withdrawn badges. */
export const awardChanges = new Observable()
