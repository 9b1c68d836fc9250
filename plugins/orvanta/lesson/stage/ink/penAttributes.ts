import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import type { PointerRecord } from '../controls/createPointerEvents.ts'
import { iconCursor } from './iconCursor.ts'
import { BASE_ERASE_ID, BASE_PEN_ID, ICONS, PEN_MODE, type PenMode, PenState } from './PenState.ts'
import type { PenPoint } from './pens.ts'

/** The settings of one stroke. */
export interface PenAttributes {
  mode: PenMode
  /** The width where it is the same all along the stroke, otherwise 0. */
  fine: number
  /** A compass or protractor draws. */
  arc?: boolean
  /** The eraser has none. */
  fill?: string
  opacity: number
  width: number
}

export type Contact = Partial<Pick<PointerRecord, 'identifier' | 'radiusX' | 'radiusY'>>

export function getPenAttributes(annotateEnable: boolean, contact: Contact = {}, point?: PenPoint): PenAttributes {
  if (point) {
    const pen = plainPen()
    return { ...pen, arc: 'arc' in point, fine: pen.width, opacity: 1 }
  }
  if (isBoardTool(contact, BASE_ERASE_ID)) {
    const width = 2 * Math.max(contact.radiusX || 1, contact.radiusY || 1)
    return { mode: PEN_MODE.ERASER, width, fine: width, opacity: 1 }
  }
  const { mode, fill, width } =
    isBoardTool(contact) && !annotateEnable
      ? plainPen()
      : { mode: PenState.penMode, fill: PenState.penColor, width: PenState.penWidth }
  const isFine = mode === PEN_MODE.ERASER || PenState.activePenAlgoFine
  return { mode, fill, width, fine: isFine ? width : 0, opacity: mode === PEN_MODE.HIGHLIGHTER ? 0.5 : 1 }
}

/** Whether a contact is one of the board's pens or erasers, which only the desktop shell tells from fingers. */
export function isBoardTool({ identifier = 0 }: Contact, from = BASE_PEN_ID): boolean {
  return identifier >= from && DesktopBridge.isEmbeddedInsideDesktop()
}

/** The pen's icon in its colour, its tip at the pointer. */
export function determineCursor({ mode, fill, width }: PenAttributes): string {
  // Browsers refuse larger cursors near the window's edge.
  const size = Math.round(Math.min(32, 22 + width))
  return iconCursor(ICONS[mode] ?? ICONS.PEN, fill ?? '#000000', size, 0, size - 1)
}

function plainPen(): Pick<PenAttributes, 'mode' | 'fill' | 'width'> {
  const mode = PEN_MODE.PEN
  return { mode, fill: PenState.penColorForMode(mode), width: PenState.penWidthForMode(mode) }
}
