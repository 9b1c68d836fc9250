import { foldCase } from '#foundation/locale/foldCase.ts'
import { tidy } from '#question-types/rules/plainText.ts'

/** Whether whoever types one name of a notebook or a page means the other. */
export function isSameName(one: string, other = ''): boolean {
  return foldCase(tidy(one)) === foldCase(tidy(other))
}
