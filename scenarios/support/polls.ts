import type { Locator, Page } from 'playwright-core'

/** Answers a poll on a learner's page, and waits until the school has the answer. */
export async function chooseOption(phone: Page, option: string): Promise<void> {
  await phone.getByRole('radio', { name: option, exact: true }).click()
  await submitAnswer(phone)
}

export async function typeAnswer(phone: Page, text: string): Promise<void> {
  await answerField(phone).fill(text)
  await submitAnswer(phone)
}

export async function submitAnswer(phone: Page): Promise<void> {
  await phone.getByRole('button', { name: 'Submit' }).click()
  await submitted(phone).waitFor()
}

export const answerField = (phone: Page): Locator => phone.locator('.polling-wrapper :is(input, textarea)')
export const submitted = (phone: Page): Locator => phone.getByText('Your answer was submitted')

/** The heights of a polling card's bars, in students. */
export function readBars(board: Page): Promise<number[]> {
  return board.locator('.overview-bubble .bar').evaluateAll((bars) => bars.map((bar) => Number(bar.textContent)))
}

/** The words of a polling card's bubbles, each with its count from two on. */
export function readBubbles(board: Page): Promise<string[]> {
  return board.locator('.bubble.text-bubble').evaluateAll((bubbles) =>
    bubbles.map((bubble) =>
      Array.from(bubble.children, (part) => part.textContent)
        .join(' ')
        .trim(),
    ),
  )
}
