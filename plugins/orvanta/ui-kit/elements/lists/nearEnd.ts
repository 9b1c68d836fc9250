/** How near to the end of a list, in pixels, its next page is asked for. */
export const NEAR_END = 400

/** What an element can still be scrolled. */
export const heightBelow = ({ scrollHeight, scrollTop, clientHeight }: Element): number =>
  scrollHeight - scrollTop - clientHeight
