/** The resource of a file address in a working copy, which may be another computer's: its file is called by the id. */
export function resourceIdOfFile(address: unknown): string | undefined {
  return typeof address === 'string' ? /^(?:url\()?["']?file:.*\/([^/]+)\.[^./]+$/.exec(address)?.[1] : undefined
}

/** The id of the resource that a school's address names. */
export function resourceIdIn(address: unknown): string | undefined {
  return typeof address === 'string' ? /resourceId=([^&"')]+)/.exec(address)?.[1] : undefined
}
