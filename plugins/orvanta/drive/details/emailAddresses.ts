export const MOST_RECIPIENTS = 20

const ADDRESS =
  /^([^<>()[\]\\.,;:\s@"]+(\.[^<>()[\]\\.,;:\s@"]+)*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-zA-Z\d-]+\.)+[a-zA-Z]{2,})$/

const LONGEST = 254

export const isEmailAddress = (text: string): boolean => text.length <= LONGEST && ADDRESS.test(text)

/** The pieces of a list, each once. */
export const splitAddresses = (text: string): string[] => [...new Set(listPieces(text).filter(Boolean))]

/** As in "Weber, Anna" <anna@home.example>. */
const NAMED_ADDRESS = /(?:"[^"\n]*"\s*|[^",;\n<>]*)<([^<>\s]+)>/g

/**
 * Mail programs put semicolons between addresses and names before them, others only a blank. A comma at the end leaves
 * an empty piece.
 */
export function listPieces(text: string): string[] {
  return text
    .replace(NAMED_ADDRESS, ' $1 ')
    .trim()
    .split(/\s*[,;]\s*|\n+/)
    .flatMap((part) => (part.split('@').length > 2 ? part.trim().split(/\s+/) : part.replace(/\s/g, '')))
}
