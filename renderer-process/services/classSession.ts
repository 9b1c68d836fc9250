/*
 * Asks the school's server about the class session. Each request of its own is a POST to a path
 * under session/, made by callSession; only the roster comes from classService. Tokens and section
 * ids are handed in by the caller, so the service keeps no session of its own.
 */
import { restUrl } from '#common/shell/restUrl.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import type { ColleagueSession } from '#tenant-server/contract/sessions.ts'
import { ajax } from './ajax.ts'
import { authService } from './authService.ts'
import { classService } from './classService.ts'
import { tenantService } from './tenantService.ts'

export interface ConnectedUser {
  mode: string
  userToken?: string
  userName?: string
}

/** The class session as the school's server knows it. */
export const classSessionService = {
  getSessionRoster: classService.getClassDetails,
  getSessionCode: (sectionId: string) => callSession('getcode', { sectionId }),
  getSessionData: () => callSession<{ sessionToken?: string; sectionId?: string | null }>('getUserSessionToken'),
  stopSession: (sessionToken: string) => callSession('stop', { sessionToken }),
  /** Another teacher's session with the class that is connected. */
  findColleague: async () => (await callSession<Partial<ColleagueSession> | undefined>('findColleague')) ?? {},
  takeOver: (sessionToken: string) => callSession('takeOver', { sessionToken }),

  async getConnectedStudents(sessionToken: string): Promise<ConnectedUser[]> {
    const answer = await callSession<{ users?: ConnectedUser[] } | undefined>('getusers', { sessionToken })
    // An answer without a list is an error, so that it can't pass for a class where nobody is
    // connected; an empty list gives an empty array.
    if (!Array.isArray(answer?.users)) throw new Error('Bad response in getConnectedStudents()')
    return answer.users.filter(({ mode }) => mode === CONSTANTS.COLLAB.MODE.LEARNER)
  },
}

function callSession<Data = unknown>(name: string, data?: object): Promise<Data> {
  // The address is built inside the callback, so it takes the tenant of the moment when
  // authService runs it.
  return authService.whileSignedIn(() => ajax.post({ url: restUrl(tenantService.tenant, `session/${name}`), data }))
}
