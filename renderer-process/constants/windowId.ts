/** Ids of the windows that hold the web application. */
export const WINDOW_ID = {
  ORVANTA: 'orvanta',
  BUILDER: 'builder',
  WHITEBOARD: 'whiteboard',
} as const
