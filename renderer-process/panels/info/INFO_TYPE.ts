/** Reasons why the wheel can't do what was asked of it. */
export const INFO_TYPE = {
  SESSION_IN_PROGRESS: 'session-in-progress',
  /** The window of the web application is open. */
  OV_OPEN: 'orvanta-open',
  UNSUPPORTED_CARD: 'unsupported-card',
  NO_NETWORK: 'no-network',
  /** There is a network, but the school doesn't answer. */
  NO_SCHOOL: 'no-school',
} as const

export type InfoType = (typeof INFO_TYPE)[keyof typeof INFO_TYPE]
