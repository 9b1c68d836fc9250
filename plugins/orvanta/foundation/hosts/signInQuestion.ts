import { generateHouseId } from '../users/houseIds.ts'

const KEY = 'orvanta-sign-in-question'

/** Makes the value that a provider has to bring back. It outlives the page, which may leave for the provider. */
export function askSignInQuestion(): string {
  const question = generateHouseId(false)
  sessionStorage.setItem(KEY, question)
  return question
}

/** The question that this window asked last, if any. It can be answered once. */
export function takeSignInQuestion(): string | null {
  const question = sessionStorage.getItem(KEY)
  sessionStorage.removeItem(KEY)
  return question
}

/** Whether the address answers the question that this window asked last; a window that has asked none takes any. */
export function answersSignInQuestion(address: string): boolean {
  const question = takeSignInQuestion()
  return question === null || /[?&]state=([^&#]*)/.exec(address)?.[1] === question
}
