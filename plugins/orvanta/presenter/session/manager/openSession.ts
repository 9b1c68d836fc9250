import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { type JoinResult, SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import { AD_HOC, CLASS_SESSION_CONSTANTS } from '../CLASS_SESSION_CONSTANTS.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { ClassSessionController } from '../ClassSessionController.ts'
import { TOO_MANY_SESSIONS } from '../sessionFailures.ts'

const { PRESENTER } = CLASS_SESSION_CONSTANTS.CLIENT_TYPE

export interface SessionWish {
  /** Only joins the session that runs, and starts none. */
  isJoining?: boolean
  /** "section" with a class's id, or "adhoc", for when no session is in use. */
  sessionType?: string
  sessionParam?: string
  /** The teacher knows that a session which is in use ends for this one. */
  isReplacing?: boolean
  /** Where the teacher has the class no more, such as one that was deleted, a session without a class will do. */
  mayLoseClass?: boolean
}

/** Takes the presenter's place in the session that is in use, else in the wanted one, which is started unless it runs. */
export async function openSession(wish: SessionWish): Promise<JoinResult> {
  const label = wish.isJoining ? 'SessionJoin' : 'SessionStarter'
  const sessionCode = await findOrStart(wish).catch((reason) => {
    throw reason === SESSION_REFUSALS.tooMany ? TOO_MANY_SESSIONS : reason
  })
  const deviceName = `${UserStore.userLoginId()}_${label}`
  return ClassroomSessionService.joinSession(label, sessionCode, PRESENTER, deviceName, PRESENTER)
}

async function findOrStart(wish: SessionWish): Promise<string> {
  const { isJoining, sessionType, sessionParam, isReplacing, mayLoseClass } = wish
  const running = await ClassSessionController.getSession()
  const classId = sessionType === CONSTANTS.PRESENTER.SECTION ? sessionParam : undefined
  const takesAny = isJoining || (!classId && sessionType !== AD_HOC)
  const isWanted = takesAny || (running.sectionId ?? undefined) === classId || (running.sectionId && !isReplacing)
  if (running.sessionToken && running.sessionCode && isWanted) return running.sessionCode
  if (isJoining) throw SESSION_REFUSALS.notActive
  const code = classId
    ? await ClassSessionController.getSessionCode(classId).catch((reason) => {
        if (!mayLoseClass || reason !== MESSAGE_KEYS.accessDenied) throw reason
      })
    : (await ClassSessionController.createSession()).sessionCode
  // Another device of hers may have gone on already.
  if (classId && !code) return findOrStart({})
  const spare = takesAny ? 'any' : isReplacing ? undefined : 'inUse'
  const { sessionCode = '' } = await ClassroomSessionService.startSession(code ?? '', { spare })
  return sessionCode
}
