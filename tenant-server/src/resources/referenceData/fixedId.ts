import { createHash } from 'node:crypto'

/** The id of a list's entry that no code compares: the same on every server, in the form of every other id. */
export function fixedId(...names: string[]): string {
  const digits = createHash('sha256').update(names.join('\n')).digest('hex')
  return `${digits.slice(0, 12)}4${digits.slice(13, 16)}8${digits.slice(17, 32)}`
}
