/** Records that come as such nest no deeper. */
const DEEPEST = 100

/**
 * The value of a field that some records hold as JSON text. What is no JSON stays as it is, and so does what nests too deep: it
 * could be read, but neither copied nor written again, and nobody could open the lesson in which it lies.
 */
export function readJsonText(text: string): unknown {
  try {
    return isTooDeep(text) ? text : JSON.parse(text)
  } catch {
    return text
  }
}

function isTooDeep(json: string): boolean {
  let depth = 0
  let isInText = false
  for (let at = 0; at < json.length; at++) {
    const sign = json[at]
    if (sign === '"') isInText = !isInText
    else if (isInText) at += sign === '\\' ? 1 : 0
    else if (sign === ']' || sign === '}') depth--
    else if ((sign === '[' || sign === '{') && ++depth > DEEPEST) return true
  }
  return false
}
