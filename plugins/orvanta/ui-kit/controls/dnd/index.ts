/*
 * Gathers the drag-and-drop wrappers for import, with `DnDContext` also attached to `DnD` as a
 * property.
 */
import { DnDWrapper, DnD as wrapForDragging } from './DnD.tsx'
import { DnDContext } from './DnDContext.tsx'

export type { DnDElement, DnDOptions, DnDProps, DnDState } from './DnD.tsx'
export const DnD = Object.assign(wrapForDragging, { DnDContext })
export { DnDContext, DnDWrapper }
export default DnD
