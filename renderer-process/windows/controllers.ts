import type { SessionState } from '#common/shell/messages.ts'

/** The controllers of windows that the wheel steers, in the parts of the shell that bring them. */
export interface Controllers {
  WhiteboardWindow?: {
    init(options: { hwrLanguage: string }): unknown
    isWindowOnTop(): boolean
    hide(): unknown
    restore(): unknown
    showAsDesktop(): unknown
    showAsWhiteboard(): unknown
    clear(): Promise<unknown>
  }
  SessionWindow?: {
    /** Goes on with the class session that the signed-in user has; true when the session takes the screen. */
    restoreSession(): Promise<boolean>
    pauseSession(): Promise<unknown>
    resumeSession(): Promise<unknown>
    stopSession(): Promise<unknown>
    close(): Promise<unknown>
    hide(): unknown
  }
  ConnectionWindow?: {
    handleSessionStateUpdated(state: SessionState | null): unknown
    isVisible(): boolean
    show(): unknown
    hide(): unknown
    close(): unknown
  }
}

export const controllers: Controllers = {}
