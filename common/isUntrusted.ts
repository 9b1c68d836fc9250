/** Whether a connection has failed by the other side's certificate. These are the system's names for what may be wrong with it. */
export function isUntrusted(error: unknown): boolean {
  const { code } = Object(error) as { code?: unknown }
  return /CERT|UNABLE_TO_VERIFY/.test(String(code))
}
