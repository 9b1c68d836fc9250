import { LONGEST_AT_ONCE } from '../elements/states/Unhurried.tsx'

/** A text's own id, the same wherever it is shown. Only a long one has it, as a short one can hardly hold a page up. */
export function idOfLong(text?: string | null): string | undefined {
  if (typeof text !== 'string' || text.length <= LONGEST_AT_ONCE) return undefined
  let hash = 0
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) | 0
  return `text ${text.length} ${hash}`
}
