import { tidy } from '#question-types/rules/plainText.ts'

/** Whether whoever types one name of a notebook or a page means the other. */
export function isSameName(one: string, other = ''): boolean {
  return tidy(one).toLowerCase() === tidy(other).toLowerCase()
}
