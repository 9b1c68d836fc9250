const [QUOTE, BACKSLASH, COMMA, OPEN_LIST, CLOSE_LIST, OPEN_RECORD, CLOSE_RECORD] = Array.from('"\\,[]{}', (sign) =>
  sign.charCodeAt(0),
)

/** No real record nests deeper. JSON that does is slow to read, and overflows the stack of whoever walks it. */
export const DEEPEST_JSON = 100

/** The ink of the largest lesson that can be saved has fewer lists and records. Reading more takes many seconds. */
const MOST_HOLDERS = 2_000_000
/** Characters for each in a longer text, such as a lesson's file with the ink of a whole unit: its points have twenty. */
const SHORTEST_HOLDER = 12
/** Bytes that each takes once it is read, and those of all. The ink of the longest file that is read takes three quarters. */
const MEMORY = { holder: 56, value: 24, most: 800_000_000 }

/**
 * Whether the lists and records of a JSON text nest deeper than this, or they or all values are far too many, told without
 * reading it.
 */
export function nestsDeeperThan(deepest: number, json: string): boolean {
  return weighJson(deepest, json) === Infinity
}

/** The bytes of memory that a JSON text takes once it is read; without end where `nestsDeeperThan` is true. */
export function weighJson(deepest: number, json: string): number {
  const mostHolders = Math.max(MOST_HOLDERS, json.length / SHORTEST_HOLDER)
  let depth = 0
  let holders = 0
  let values = 0
  let isInText = false
  for (let at = 0; at < json.length; at++) {
    const sign = json.charCodeAt(at)
    if (sign === QUOTE) isInText = !isInText
    else if (isInText) at += sign === BACKSLASH ? 1 : 0
    else if (sign === COMMA) values++
    else if (sign === CLOSE_LIST || sign === CLOSE_RECORD) depth--
    else if ((sign === OPEN_LIST || sign === OPEN_RECORD) && (++depth > deepest || ++holders > mostHolders))
      return Infinity
  }
  const memory = holders * MEMORY.holder + values * MEMORY.value
  return memory > MEMORY.most ? Infinity : memory
}
