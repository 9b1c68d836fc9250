export const isRightToLeft = (element: Element): boolean => getComputedStyle(element).direction === 'rtl'

/** The arrow keys that lead on and back in a row, or into and out of a branch, as the element is read. */
export const sidewardKeys = (element: Element): [on: string, back: string] =>
  isRightToLeft(element) ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft']
