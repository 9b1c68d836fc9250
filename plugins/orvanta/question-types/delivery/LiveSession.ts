/*
 * Gives the presenter's page one interface for two kinds of session. One variant wraps a session
 * manager that it creates and hands its calls on to it; the other steers the desktop shell and
 * mirrors the state that the shell reports. Status and state are getters, so an observer reads the
 * current value at each access. Whoever opens a session has to destroy it, which releases the
 * manager or the shell's callback.
 */
import { observable, runInAction } from 'mobx'
import { shellService } from '#assessment/services/sendRequest.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { PresenterSessionManager } from '#presenter/session/manager/PresenterSessionManager.ts'
import type { SessionStatus } from '#presenter/session/manager/SessionState.ts'
import type { PresenterSessionState } from '#presenter/session/sessionRecords.ts'
import type { DeliverySettingsRecord } from './DeliverySettingsRecord.ts'

/** The class session in which an assessment is given: the page's own, or the desktop shell's. It is observable. */
export interface LiveSession {
  readonly status: SessionStatus
  readonly state: PresenterSessionState
  /** Only the page's own session has one. */
  readonly manager?: PresenterSessionManager
  start(assessmentId: string, assessmentDeliveryOptions: DeliverySettingsRecord): Promise<unknown>
  pause(): Promise<unknown>
  resume(): Promise<unknown>
  stop(): Promise<unknown>
  /** Where another window has them. */
  showResults?(): unknown
  /** Leaves the page. */
  exit(): unknown
  /** The session goes on. */
  destroy(): void
}

/** With the class's id that class's session; without one whichever runs. */
export function openOwnSession(sectionId?: string): LiveSession {
  // An empty id counts as none, too.
  const manager = new PresenterSessionManager(
    sectionId ? { sessionType: CONSTANTS.PRESENTER.SECTION, sessionParam: sectionId } : {},
  )
  return {
    manager,
    get status() {
      return manager.status
    },
    get state() {
      return manager.state
    },
    start: (id, assessmentDeliveryOptions) => manager.startAssessment({}, id, { assessmentDeliveryOptions }),
    pause: () => manager.pauseActivity(),
    resume: () => manager.resumeActivity(),
    stop: () => manager.stopActivity(),
    exit: () => leavePage(),
    destroy: () => manager.destroy(),
  }
}

export function followShellSession(): LiveSession {
  const shell = shellService()
  const callbacks = DesktopBridge.presenterSessionCallbackService
  // With `deep: false` just the replacement of the whole state is observed, not a change inside
  // it. Without a callback service the state stays empty, and the status is 'unavailable'.
  const state = observable.box<PresenterSessionState>(callbacks?.getSessionState() ?? {}, { deep: false })
  const handleChange = (changed: object | null) => runInAction(() => state.set(changed ?? {}))
  // Bound after the box is filled, as the handler writes to it.
  callbacks?.bindToSessionState(handleChange)
  return {
    get status() {
      return state.get().sessionToken ? 'ready' : 'unavailable'
    },
    get state() {
      return state.get()
    },
    // The `async` wrappers fit the shell's calls to the interface: an exception in one becomes a
    // rejected promise.
    start: async (id, assessmentDeliveryOptions) => shell.startAssessment(id, { assessmentDeliveryOptions }),
    pause: async () => shell.pauseAssessment(),
    resume: async () => shell.resumeAssessment(),
    stop: async () => shell.stopAssessment(),
    showResults: () => shell.showResults(),
    exit: () => shell.exitBuilder(true),
    // Unbinding passes the same function object that was bound.
    destroy: () => callbacks?.unbindToSessionState(handleChange),
  }
}
