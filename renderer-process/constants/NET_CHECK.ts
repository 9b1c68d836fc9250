/** Limits of the connection's strength, which goes from 0.1 to 1. */
export const NET_CHECK = {
  /** From here down the connection counts as weak. */
  THRESHOLD: 0.5,
  /** From here down it is bad. */
  WARNING: 0.25,
} as const
