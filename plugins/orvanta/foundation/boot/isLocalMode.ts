/** The desktop shell shows its own copy of the application, which works without the school's server. */
export function isLocalMode(): boolean {
  return location.href.includes('ovdURL=true')
}
