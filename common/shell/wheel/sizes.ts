/** Sides in pixels of the wheel's window with the hub alone and with its ring. */
export const COLLAPSED_SIZE = 90
export const EXPANDED_SIZE = 250
