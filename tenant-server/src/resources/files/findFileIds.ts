const FILE_IDS = /(?:resourceId=|"resourceId":"|"resource":\{[^{}]*?"id":")([\w-]+)/g

/** The files that a card or a lesson names, given as JSON. Whether they may be read is for the caller to ask. */
export function findFileIds(json: string): string[] {
  return [...new Set(Array.from(json.matchAll(FILE_IDS), ([, id]) => id!))]
}
