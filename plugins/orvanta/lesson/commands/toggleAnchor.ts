import type { ComponentActions } from '../model/Component.ts'

export type AnchorKind = 'anchor' | 'anchorMove' | 'anchorResize' | 'anchorRotate'

const NO_PARTS = { anchorMove: false, anchorResize: false, anchorRotate: false }

/** The actions with one anchor switched. All three partial anchors together are the whole one. */
export function toggleAnchor(actions: ComponentActions = {}, kind: AnchorKind): ComponentActions {
  const { restrictors = {} } = actions
  const flipped = { ...restrictors, [kind]: !restrictors[kind] }
  if (kind === 'anchor') return { ...actions, restrictors: { ...flipped, ...NO_PARTS } }
  const isWhole = Boolean(flipped.anchorMove && flipped.anchorResize && flipped.anchorRotate)
  return { ...actions, restrictors: { ...flipped, ...(isWhole && NO_PARTS), anchor: isWhole } }
}
