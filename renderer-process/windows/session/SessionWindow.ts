import { logService } from '#common/LogService.ts'
import type { Card, ConnectedStudent, SessionOutcome, SessionRequests, SessionState } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { hideWindow, showWindow, toggleWindow } from '#common/shell/windowUtils.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { analyticsService } from '../../services/analyticsService.ts'
import { classSessionService } from '../../services/classSession.ts'
import { tenantService } from '../../services/tenantService.ts'
import { answerOf, WindowClosed } from '../answerOf.ts'
import { sessionWindows } from './sessionWindows.ts'

const { SECTION, JOIN } = CONSTANTS.PRESENTER
const { POLL } = CONSTANTS.QUESTION_SET_MODE
const PATIENCE = 30_000

/** How often the shell has left a session. */
let timesLeft = 0

/** The session's page has turned a request down, or hasn't answered. The message, if it has one, is for the teacher. */
export class SessionRefusal extends Error {}

interface SessionStart {
  /** Null for a session without a class. */
  classId: string | null
  tenant: string
  isReplacing?: boolean
}

/** The teacher's session at the school, which the wheel may not have heard of: it began on another device, or before a sign-in. */
interface SessionInUse {
  sessionToken: string
  classId: string | null
  hasStudents: boolean
}

/** Drives the window whose page holds the class session. Every request settles with that page's answer. */
export const SessionWindow = {
  /** Begins the wanted session or goes on with it. Starts none, but tells the one that would end, until the teacher agrees. */
  async startSession({ classId, tenant, isReplacing }: SessionStart): Promise<SessionInUse | undefined> {
    const inUse = isReplacing ? undefined : await findSessionInUse()
    if (inUse && inUse.classId !== classId) return inUse
    const wish = [classId ? SECTION : 'adhoc', classId ?? 'none', isReplacing && 'replacing']
    await open(tenant, wish.filter(Boolean).join('/'))
    return undefined
  },

  /** Goes on with the session that the signed-in teacher has. True when students are in it. */
  async restoreSession(): Promise<boolean> {
    const inUse = await findSessionInUse()
    if (!inUse) return false
    if (readSessionState().sessionToken !== inUse.sessionToken) await open(tenantService.tenant, JOIN)
    return inUse.hasStudents
  },

  async stopSession(): Promise<void> {
    await request('session-stop')
  },
  pauseSession: () => request('session-pause', POLL),
  resumeSession: () => request('session-resume'),
  disconnectStudent: (student: ConnectedStudent) => request('session-student-disconnect', student),

  async shareCard(card: Card, groups: { id: string }[] = [], users: ConnectedStudent[] = []): Promise<void> {
    await request('session-card-share', card, groups, users)
    analyticsService.capture(EVENT_TYPES.SHARE_CONTENT)
  },

  async startPoll(pollType: string, pollOptions: unknown, card: Card, index: number): Promise<void> {
    await request('session-poll-start', { pollType, pollOptions }, card, index)
    analyticsService.capture(EVENT_TYPES.START_POLL)
  },

  startAssessment: (assessmentId: string, settings: { assessmentDeliveryOptions: unknown }) =>
    request('session-assessment-start', assessmentId, settings),
  pauseActivity: () => request('session-activity-pause'),
  resumeActivity: () => request('session-activity-resume'),
  stopActivity: () => request('session-activity-stop'),
  isActivityInProgress: async () =>
    Boolean(readSessionState().sessionToken && (await request('session-activity-query'))),
  bindPollCardToSession: (card: Card): void => tell(request('session-poll-card-bind', card)),
  toggleResultViewer: (): void => tell(request('session-results-toggle')),

  toggle: (): void => toggleWindow(WINDOW_ID.SESSION),
  show: (): void => showWindow(WINDOW_ID.SESSION),
  hide: (): void => hideWindow(WINDOW_ID.SESSION),

  /** The shell leaves the session, which goes on at the school. */
  async close(): Promise<void> {
    timesLeft += 1
    await sessionWindows.closeSession()
    if (readSessionState().sessionToken) publishSessionState(null)
  },
}

// Only the session's own page hears this: main gives the request back to its sender.
host.on('results-viewer-hide', SessionWindow.hide)

export function readSessionState(): SessionState {
  return (host.windows.shared.get('sessionState') as SessionState | null | undefined) ?? {}
}

/** Stored first, so that a window that opens upon the event starts from it. */
export function publishSessionState(state: SessionState | null): void {
  host.windows.shared.set('sessionState', state)
  host.windows.events.emit('session-state', state)
}

async function findSessionInUse(): Promise<SessionInUse | undefined> {
  const before = timesLeft
  const { sessionToken, sectionId } = await classSessionService.getSessionData()
  if (!sessionToken) return undefined
  const hasStudents = (await classSessionService.getConnectedStudents(sessionToken)).length > 0
  // Whose session this is may have signed out meanwhile.
  if (timesLeft !== before) throw new SessionRefusal()
  // The web application's header leaves an empty ad hoc session behind, which nobody has asked for.
  return hasStudents || sectionId ? { sessionToken, classId: sectionId ?? null, hasStudents } : undefined
}

async function open(tenant: string, wish: string): Promise<void> {
  const { events } = host.windows
  await sessionWindows.openSession(tenant, wish)
  const { promise, resolve } = withResolvers<SessionOutcome>()
  events.on('session-window-ready', resolve)
  try {
    await settle(promise)
  } catch (error) {
    // One that has closed may have made room for the next teacher's.
    if (!(error instanceof WindowClosed)) await SessionWindow.close()
    throw error
  } finally {
    events.off('session-window-ready', resolve)
  }
}

async function request<Name extends keyof SessionRequests>(
  name: Name,
  ...values: SessionRequests[Name]
): Promise<unknown> {
  if (!readSessionState().sessionToken) throw new SessionRefusal()
  const { events } = host.windows
  const id = generateHouseId()
  const { promise, resolve } = withResolvers<SessionOutcome>()
  let isAnswered = false
  const hear = (answered: string, outcome: SessionOutcome) => {
    if (answered !== id) return
    isAnswered = true
    resolve(outcome)
  }
  events.on('session-answer', hear)
  // The compiler can't see that these are the arguments of this very name.
  Reflect.apply(events.emit, events, [name, id, ...values])
  try {
    return await settle(promise)
  } finally {
    events.off('session-answer', hear)
    // What the teacher has been told to have failed must not happen later.
    if (!isAnswered) events.emit('session-request-drop', id)
  }
}

async function settle(answer: Promise<SessionOutcome>): Promise<unknown> {
  const silence = withResolvers<SessionOutcome>()
  const timer = setTimeout(silence.resolve, PATIENCE, { ok: false })
  const heard = answerOf(WINDOW_ID.SESSION, answer)
  const outcome = await Promise.race([heard, silence.promise]).finally(() => clearTimeout(timer))
  if (!outcome.ok) throw new SessionRefusal(outcome.reason)
  return outcome.value
}

/** For requests whose callers don't wait. */
function tell(answer: Promise<unknown>): void {
  answer.catch((error) => logService.warn('SessionWindow -> request', error))
}
