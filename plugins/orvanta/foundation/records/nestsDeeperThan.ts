const [QUOTE, BACKSLASH, COLON, COMMA, OPEN_LIST, CLOSE_LIST, OPEN_RECORD, CLOSE_RECORD] = Array.from(
  '"\\:,[]{}',
  (sign) => sign.charCodeAt(0),
)

/** No real record nests deeper. JSON that does is slow to read, and overflows the stack of whoever walks it. */
export const DEEPEST_JSON = 100

/** The ink of the largest lesson that can be saved has fewer lists and records. Reading more takes many seconds. */
const MOST_HOLDERS = 2_000_000
/** Characters for each in a longer text, such as a lesson's file with the ink of a whole unit: its points have twenty. */
const SHORTEST_HOLDER = 12
/** Bytes that each takes once it is read, and those of all. The ink of the longest file that is read takes three quarters. */
const MEMORY = { holder: 56, value: 24, most: 800_000_000 }

/** Different names of fields. Real records share a few hundred, and each further one costs as much as a thousand letters. */
const MOST_NAMES = 20_000
const SLOTS = 2 ** 18
/** Secret, so that nobody can make up different names that count as one. */
const FACTOR = 2 ** 30 + ((crypto.getRandomValues(new Uint32Array(1))[0]! >>> 2) | 1)

/**
 * Whether the lists and records of a JSON text nest deeper than this, or they, the names in them or all values are far too many,
 * told without reading it.
 */
export function nestsDeeperThan(deepest: number, json: string): boolean {
  return weighJson(deepest, json) === Infinity
}

/** The bytes of memory that a JSON text takes once it is read; without end where `nestsDeeperThan` is true. */
export function weighJson(deepest: number, json: string): number {
  // A short text has no room for as many.
  const known = json.length > 4 * MOST_NAMES ? new Uint8Array(SLOTS) : undefined
  const mostHolders = Math.max(MOST_HOLDERS, json.length / SHORTEST_HOLDER)
  let depth = 0
  let holders = 0
  let values = 0
  let names = 0
  let textAt = 0
  let isInText = false
  for (let at = 0; at < json.length; at++) {
    const sign = json.charCodeAt(at)
    if (sign === QUOTE) {
      isInText = !isInText
      if (isInText) textAt = at
    } else if (isInText) at += sign === BACKSLASH ? 1 : 0
    else if (sign === COLON && known) {
      const slot = slotOf(json, textAt, at)
      if (!known[slot] && ++names > MOST_NAMES) return Infinity
      known[slot] = 1
      textAt = at
    } else if (sign === COMMA) values++
    else if (sign === CLOSE_LIST || sign === CLOSE_RECORD) depth--
    else if ((sign === OPEN_LIST || sign === OPEN_RECORD) && (++depth > deepest || ++holders > mostHolders))
      return Infinity
  }
  const memory = holders * MEMORY.holder + values * MEMORY.value
  return memory > MEMORY.most ? Infinity : memory
}

function slotOf(json: string, start: number, end: number): number {
  let hash = 0
  // The upper bits go into the lower ones, which a product alone leaves as they are: like names would count as one.
  for (let at = start; at < end; at++) hash = Math.imul((hash ^ (hash >>> 15)) + json.charCodeAt(at), FACTOR)
  return hash >>> 14
}
