import type { Card, SessionState } from '#common/shell/messages.ts'
import type { PanelClass } from '../../panels/panelProps.ts'

export type WhiteboardMode = 'Pen' | 'Whiteboard'

export interface WheelState {
  /** The hub alone, or the hub with its ring; also set while a panel is open. */
  collapsed: boolean
  windowCollapsed: boolean
  panel: PanelClass | false
  panelProps: object
  isLoggedIn: boolean
  isOnline: boolean
  sessionState: SessionState | null
  /** Whether a class session goes on isn't known yet. */
  isRestoring: boolean
  activeCard: Card | false
  /** The whiteboard mode that the wheel started last. */
  selectedItem: WhiteboardMode | ''
  /** The ring is the half one with the recorder's buttons. */
  halfWheel: boolean
  recorder: boolean
  recording: boolean
  recorderPaused: boolean
  whiteboardLoaded: boolean
  /** Set while the window moves or changes its size. */
  wheelMoveClass: string
  moveFinished: boolean
}

export const firstState: WheelState = {
  collapsed: true,
  windowCollapsed: false,
  panel: false,
  panelProps: {},
  isLoggedIn: false,
  isOnline: true,
  sessionState: null,
  isRestoring: false,
  activeCard: false,
  selectedItem: '',
  halfWheel: false,
  recorder: false,
  recording: false,
  recorderPaused: false,
  whiteboardLoaded: false,
  wheelMoveClass: '',
  moveFinished: true,
}

/** What a press on the hub changes. While the recorder is at work the wheel never shrinks to its hub. */
export function toggleMenu({ recorder, recording, panel, halfWheel, collapsed }: WheelState): Partial<WheelState> {
  if (recorder && recording) {
    return { collapsed: false, windowCollapsed: false, panel: false, halfWheel: panel ? true : !halfWheel }
  }
  if (recorder) return { recorder: false, halfWheel: false, windowCollapsed: false, collapsed: false, panel: false }
  return collapsed
    ? { collapsed: false, panel: false, windowCollapsed: true, moveFinished: false }
    : { collapsed: true, windowCollapsed: false, moveFinished: false }
}
