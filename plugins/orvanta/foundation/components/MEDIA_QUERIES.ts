/** The page's size classes and orientations. */
export const MEDIA_QUERIES = {
  SMALL: '(max-width:649px)',
  MEDIUM: '(min-width:650px) and (max-width:959px)',
  LARGE: '(min-width:960px)',
  ORIENTATION: { PORTRAIT: 'portrait', LANDSCAPE: 'landscape' },
} as const

/**
 * Devices on which a tool has no room, by the screen and not by the page: that is narrow too when it is zoomed or shares
 * the screen. Some browsers zoom the screen's width as well, but whoever has a mouse sits at a computer. Others always
 * name the screen's width as it is held upright: there a wide page tells that it lies on its side.
 */
export const DEVICE_QUERIES = {
  // Turned sideways, a phone is as wide as a tablet, but no tablet is so low.
  PHONE: '(max-device-width:649px) and (pointer:coarse), (max-device-height:449px) and (pointer:coarse)',
  PHONE_OR_TABLET: '(max-device-width:959px) and (max-width:959px) and (pointer:coarse)',
} as const
