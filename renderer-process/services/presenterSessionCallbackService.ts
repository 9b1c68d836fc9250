/*
 * Answers the shell's requests about a running session by calling the manager that the page has
 * handed over, and publishes the session's state to the other windows. A request arrives as an
 * event with an id and its values, passes through one common method that checks, runs and reports
 * it, and leaves as an answer with the same id. The page has to hand over its manager first, as
 * this also binds the events. Until the manager has a session token, requests are refused.
 */
import { logService } from '#common/LogService.ts'
import type { SessionOutcome, SessionRequests, SessionState } from '#common/shell/messages.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import type { SessionCallbacks } from '#foundation/hosts/ShellDesktop.ts'
import type { PresenterSessionManager } from '#presenter/session/manager/PresenterSessionManager.ts'
import { host } from '../host.ts'
import { publishSessionState, readSessionState, SessionWindow } from '../windows/session/SessionWindow.ts'
import { WhiteboardWindow } from '../windows/whiteboard/WhiteboardWindow.ts'

const source = 'presenterSessionCallbackService'

/**
 * Ties each request to a handler with the matching values, so a new request without a handler
 * doesn't compile.
 */
type Handlers = {
  [Name in keyof SessionRequests]: (manager: PresenterSessionManager, ...values: SessionRequests[Name]) => unknown
}

/**
 * The two stops hide the session's window after the manager has succeeded; if it fails, the window
 * stays. Results go to that window for an assessment, and to the whiteboard for anything else.
 */
const handlers: Handlers = {
  'session-stop': (manager) => manager.stopSession().then(SessionWindow.hide),
  'session-pause': (manager, mode) => manager.pauseSession(mode),
  'session-resume': (manager) => manager.resumeSession(CONSTANTS.QUESTION_SET_MODE.POLL),
  'session-student-disconnect': (manager, student) => manager.disconnectStudent(student),
  'session-results-toggle': (manager) =>
    manager.sessionState.sessionActivity?.assessmentToken
      ? SessionWindow.toggle()
      : WhiteboardWindow.toggleAsPollResults(),
  'session-poll-start': (manager, poll, card, index) => manager.startPoll(poll, card, index),
  'session-assessment-start': (manager, id, settings) => manager.startAssessment({}, id, settings),
  'session-activity-pause': (manager) => manager.pauseActivity(),
  'session-activity-resume': (manager) => manager.resumeActivity(),
  'session-activity-stop': (manager) => manager.stopActivity().then(SessionWindow.hide),
  'session-card-share': (manager, card, groups, users) => manager.shareCard(card, groups, users, true),
  'session-poll-card-bind': (manager, card) => manager.bindPollCardToSession(card),
  'session-activity-query': (manager) => manager.isActivityInProgress(),
}

/** What the page does without the school. */
const local = new Set<keyof Handlers>(['session-results-toggle', 'session-activity-query'])

/** What would go on in front of the students although the teacher was told that it has failed. */
const starts = new Set<keyof Handlers>(['session-poll-start', 'session-assessment-start'])

/** In the session's window: turns the shell's requests into calls on the page's manager, and tells everybody its state. */
class PresenterSessionCallbacks implements SessionCallbacks {
  /**
   * Empty before the page hands over its manager, and again once the window's address is about to
   * change.
   */
  private held: { manager: PresenterSessionManager; explain: (reason: unknown) => string } | undefined
  private isBound = false
  /** Requests for which nobody waits any more. */
  private readonly dropped = new Set<string>()

  setManager(manager: PresenterSessionManager, explain: (reason: unknown) => string): void {
    // Set before the events are bound, so that the first request finds it. A later call just
    // replaces the manager, as the bound handlers read this field anew.
    this.held = { manager, explain }
    this.bindEvents()
  }

  handleReady(isReady: boolean, reason?: string): void {
    host.windows.events.emit('session-window-ready', isReady ? { ok: true } : { ok: false, reason })
  }

  handleStateChange(record: object): void {
    // The round trip through JSON makes a plain copy that no longer changes with the manager's
    // record.
    const state: SessionState = JSON.parse(JSON.stringify(record, leaveOutLong))
    // Without a token the end is told just when the last published state still had one; otherwise
    // there is nothing to end.
    if (state.sessionToken) publishSessionState(state)
    else if (readSessionState().sessionToken) publishSessionState(null)
  }

  getSessionState(): SessionState {
    return readSessionState()
  }

  bindToSessionState(listener: (state: SessionState | null) => void): void {
    host.windows.events.on('session-state', listener)
  }

  unbindToSessionState(listener: (state: SessionState | null) => void): void {
    host.windows.events.off('session-state', listener)
  }

  /** They stay bound, so that a request is answered also after the session's end, or after a stop that has failed. */
  private bindEvents(): void {
    if (this.isBound) return
    this.isBound = true
    const { events } = host.windows
    for (const name of Object.keys(handlers) as (keyof Handlers)[]) {
      events.on(name, async (id: string, ...values: unknown[]) =>
        events.emit('session-answer', id, await this.answer(id, name, values)),
      )
    }
    events.on('session-request-drop', (id) => this.dropped.add(id))
    // The bindings outlive the manager: until the next one is handed over, requests are still
    // answered, with a refusal.
    events.on('session-url-changing', () => {
      this.held?.manager.destroy()
      this.held = undefined
    })
  }

  private async answer(id: string, name: keyof Handlers, values: unknown[]): Promise<SessionOutcome> {
    // Kept in a local constant, because the field may be emptied during the waiting below, and the
    // catch still needs its explain.
    const { held } = this
    if (!held?.manager.state.sessionToken) {
      logService.info(`${source} -> ${name} -> reject - 2`)
      return { ok: false, reason: held?.manager.failure }
    }
    try {
      if (!local.has(name)) await held.manager.reachSchool()
      // The request may have been dropped while the school was being reached. Nothing has been
      // started yet, so there is nothing to undo.
      if (this.dropped.has(id)) return { ok: false }
      const result = await Reflect.apply(handlers[name], undefined, [held.manager, ...values])
      // Here the drop came while the handler ran, so a poll or assessment that has just begun is
      // stopped again. Other requests keep their effect.
      if (this.dropped.has(id) && starts.has(name)) await held.manager.stopActivity()
      logService.info(`${source} -> ${name} -> resolve`)
      // Just a boolean is passed on, such as the answer to session-activity-query; whatever else a
      // manager's method returns stays here.
      return { ok: true, value: typeof result === 'boolean' ? result : undefined }
    } catch (reason) {
      logService.info(`${source} -> ${name} -> reject - 1`, reason)
      return { ok: false, reason: held.explain(reason) }
    }
  }
}

/** Every window reads the state anew with each answer. A poll's card may be a screenshot; the class's drawings are read one by one. */
function leaveOutLong(key: string, value: unknown): unknown {
  // JSON.stringify leaves out a property whose replacement is undefined, at any depth of the
  // record.
  return key === 'card' || key === 'jsonAnswer' ? undefined : value
}

export const presenterSessionCallbackService = new PresenterSessionCallbacks()
