import type { Placement } from '#ui-kit/elements/buttons/placeDropdown.ts'

const GAP = 8

/**
 * Above the button, or below it where only there is room, and always inside the page. The given share of the panel's
 * overhang lies left of the button.
 */
export const placePanel =
  (share: number): Placement =>
  (button, panel, page) => {
    const width = Math.min(panel.width, page.width - 2 * GAP)
    const wished = button.left - share * (width - (button.right - button.left))
    const [above, below] = [button.top - 2 * GAP, page.height - button.bottom - 2 * GAP]
    const isAbove = above >= panel.height || above >= below
    const height = Math.min(panel.height, isAbove ? above : below)
    return {
      left: Math.max(GAP, Math.min(wished, page.width - GAP - width)),
      top: isAbove ? button.top - GAP - height : button.bottom + GAP,
      width,
      height,
    }
  }
