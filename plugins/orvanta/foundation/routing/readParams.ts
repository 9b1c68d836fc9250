/** The segments of a route's path after the first: a page's parameters. */
export function readParams(pathname: string): string[] {
  return pathname.split('/').filter(Boolean).slice(1).map(decode)
}

/** The browser writes blanks and letters beyond English as escapes; a "%" of the text itself stays. */
function decode(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}
