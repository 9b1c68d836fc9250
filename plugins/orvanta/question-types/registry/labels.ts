import { lang } from '#foundation/locale/lang.ts'

/** The letter of a row of a match list, from "a" in every language. */
export function rowLetter(index: number): string {
  return index < 26 ? String.fromCharCode('a'.charCodeAt(0) + index) : String(index + 1)
}

/** The letter under which the teacher sees a blank. */
export function getOptionPrefix(index: number): string {
  return lang.assessmentQuestionFillBlank.blankPromptListStyleAlpha[index] ?? String(index + 1)
}
