import type { Size } from '#foundation/utils/geometry.ts'

/** All lengths are shares of the stage. An area is a row of sub-areas. */
export interface LayoutTemplate {
  areas: Record<string, Record<string, Size>>
  contentSpacing: Size
  borderPadding: { left: number; top: number }
}

const FULL_WIDTH = 0.96
const FULL_HEIGHT = 0.81

const column = (width: number): Size => ({ width, height: FULL_HEIGHT })
const row = (height: number): Size => ({ width: FULL_WIDTH, height })

/** Only the first area may have several sub-areas: in a later one they would step downwards. */
function aboveHud<Areas extends LayoutTemplate['areas']>(areas: Areas) {
  return {
    areas: { ...areas, hudArea: { hudContentArea: row(0.11) } },
    contentSpacing: { width: 0.02, height: 0.025 },
    borderPadding: { left: 0.02, top: 0.03 },
  }
}

export const LAYOUTS = {
  TEST_LAYOUT: aboveHud({ gameArea: { contentArea1: column(FULL_WIDTH) } }),
  GAME_LEFT_ITEMS_RIGHT: aboveHud({ contentArea: { gameContentArea: column(0.62), itemBankArea: column(0.32) } }),
  GAME_CENTER_ITEMS_CENTER: aboveHud({ contentArea: { gameContentArea: column(FULL_WIDTH) } }),
  GAME_RIGHT_ITEMS_LEFT: aboveHud({ contentArea: { itemBankArea: column(0.25), gameContentArea: column(0.69) } }),
  LABELLED_DIAGRAM_GAME: aboveHud({
    contentArea: { leftLabelArea: column(0.2), gameContentArea: column(0.52), rightLabelArea: column(0.2) },
  }),
  GAME_BOTTOM_ITEMS_TOP: aboveHud({
    topContentArea: { itemBankArea: row(0.23) },
    bottomContentArea: { gameContentArea: row(0.555) },
  }),
} satisfies Record<string, LayoutTemplate>

export type LayoutName = keyof typeof LAYOUTS
