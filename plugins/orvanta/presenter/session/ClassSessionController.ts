import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type {
  ColleagueSession,
  ConnectedUser,
  EarlierSession,
  Joining,
  JoinResult,
  SectionInfo,
  SessionRoster,
  UserSessionStatus,
} from '#tenant-server/contract/sessions.ts'
import { ClassSessionSchema, type SessionRecord } from './sessionRecords.ts'

export interface Sparing {
  /** Any running session, or only one with a class or with learners in it. */
  spare?: 'any' | 'inUse'
}

/** The school's class sessions. Refusals reject with their first key. */
export const ClassSessionController = {
  getCollabServerURL: async () => (await ask<{ url?: string }>('session/getcollabserverurl')).url ?? null,

  async getSessionCode(sectionId: string): Promise<string> {
    const { sessionCode } = await ask<{ sessionCode?: string }>('session/getcode', { sectionId })
    if (!sessionCode) throw 'No session code'
    return sessionCode
  },

  /** Without a token when the teacher has none running. */
  getSession: () => askForRecord('session/getUserSessionToken'),
  createSession: (sectionId?: string) => askForRecord('session/create', { sectionId }),
  /** Ends the teacher's running session, unless it is to be spared: then the answer is that one. */
  startSession: (serverUrl: string | null, sessionCode: string, options?: Sparing) =>
    askForRecord('session/start', { serverUrl, sessionCode, ...options }),
  /** With `isChange` the students may go on with a colleague who teaches the class, too. */
  stopSession: (sessionToken: string, isChange?: boolean) => post('session/stop', { sessionToken, isChange }),
  /** Another teacher's session with the class that is connected; without a token when there is none. */
  findColleague: async () => {
    const { teacherName, ...session } = await ask<Partial<ColleagueSession>>('session/findColleague')
    return { ...ClassSessionSchema(session), teacherName }
  },
  /** Ends that session, and has its students come to the teacher's own. */
  takeOver: (sessionToken: string) => post('session/takeOver', { sessionToken }),
  /** Without an id nothing is presented any more. */
  present: (lessonId?: string) => askForRecord('classroom/session/present', { lessonId }),
  /** For a page that goes on with its lesson. Now or never: later, it would give the lesson to the next class. */
  presentAgain: (lessonId: string) =>
    FetchClient.post('classroom/session/present', { lessonId }, { care: 'background' }).catch((reason) =>
      ErrorLog.warn('ClassSessionController -> presentAgain', reason),
    ),
  /** The id of the lesson on which a lesson or an activity is presented: its own, or that of a temporary one. */
  prepareLesson: async (id: string, classId?: string | null) =>
    (await ask<{ lessonId: string }>('classroom/session/prepareLesson', { id, classId })).lessonId,
  findEarlier: async (lessonId: string) =>
    (await post<EarlierSession[]>('classroom/session/findEarlier', { lessonId })).data ?? [],
  /** Files a temporary lesson in the teacher's drive. */
  keepLesson: (lessonId: string, name?: string) => post('classroom/session/keepLesson', { lessonId, name }),
  /** Without it, a temporary lesson that was written on is filed when its session ends. */
  discardLesson: (lessonId: string) => post('classroom/session/discardLesson', { lessonId }),

  fetchRoster: (sessionCode: string) => ask<SessionRoster>('classroom/session/fetchRoster', { sessionCode }),
  joinSession: (joining: Joining) =>
    ask<JoinResult>('classroom/session/join', { ...joining, mode: joining.mode ?? joining.deviceType }),
  rejoinSession: (userToken: string) => post<JoinResult>('session/rejoin', { userToken }),
  leaveSession: (userToken: string) => post('classroom/session/leave', { userToken }),

  getSection: (sessionToken: string) => ask<SectionInfo>('classroom/session/getSection', { sessionToken }),

  /** With `evenAway` everybody who has joined. */
  async getConnectedUsers(sessionToken: string, evenAway?: boolean): Promise<ConnectedUser[]> {
    const { users } = await ask<{ users?: ConnectedUser[] }>('session/getusers', { sessionToken, evenAway })
    return Array.isArray(users) ? users : []
  },

  getUserSessionStatus: (userToken: string) =>
    ask<Partial<UserSessionStatus>>('classroom/session/getUserSessionStatus', { userToken }),

  removeConnectedUser: (userToken: string) => ask('session/disconnect', { userToken }),
}

function post<Data>(path: string, body: object = {}) {
  return FetchClient.post<Data>(path, body)
}

async function ask<Data>(path: string, body?: object): Promise<Data> {
  return (await post<Data>(path, body)).data ?? ({} as Data)
}

async function askForRecord(path: string, body?: object): Promise<SessionRecord> {
  return ClassSessionSchema(await ask(path, body))
}
