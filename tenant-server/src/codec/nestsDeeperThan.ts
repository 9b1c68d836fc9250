const [QUOTE, BACKSLASH, OPEN_LIST, CLOSE_LIST, OPEN_RECORD, CLOSE_RECORD] = Buffer.from('"\\[]{}')

/** No real record nests deeper. JSON that does is slow to read, and overflows the stack of whoever walks it. */
export const DEEPEST_JSON = 100

/** The ink of the largest lesson that can be saved has fewer lists and records. Reading more takes many seconds. */
const MOST_HOLDERS = 2_000_000

/** Whether the lists and records of a JSON text nest deeper than this, or are far too many, told without reading it. */
export function nestsDeeperThan(deepest: number, json: string): boolean {
  let depth = 0
  let holders = 0
  let isInText = false
  for (let at = 0; at < json.length; at++) {
    const sign = json.charCodeAt(at)
    if (sign === QUOTE) isInText = !isInText
    else if (isInText) at += sign === BACKSLASH ? 1 : 0
    else if (sign === CLOSE_LIST || sign === CLOSE_RECORD) depth--
    else if ((sign === OPEN_LIST || sign === OPEN_RECORD) && (++depth > deepest || ++holders > MOST_HOLDERS))
      return true
  }
  return false
}
