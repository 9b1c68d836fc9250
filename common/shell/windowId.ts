/** Ids of the windows that several parts of the shell look for. */
export const WINDOW_ID = {
  ORVANTA: 'orvanta',
  BUILDER: 'builder',
  WHITEBOARD: 'whiteboard',
  SESSION: 'presenter-session',
  CONNECTION: 'connection',
} as const
