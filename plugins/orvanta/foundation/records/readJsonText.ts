import { DEEPEST_JSON, nestsDeeperThan } from './nestsDeeperThan.ts'

/**
 * The value of a field that some records hold as JSON text. What is no JSON stays as it is, and so does what nests too deep: it
 * could be read, but neither copied nor written again, and nobody could open the lesson in which it lies.
 */
export function readJsonText(text: string): unknown {
  try {
    return nestsDeeperThan(DEEPEST_JSON, text) ? text : JSON.parse(text)
  } catch {
    return text
  }
}
