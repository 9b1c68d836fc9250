import type { Page } from 'playwright-core'

/** Opens the students' entrance of a school and gives the class's code. */
export async function enterCode(phone: Page, schoolUrl: string, code: string): Promise<void> {
  await phone.goto(`${schoolUrl}/student`)
  await phone.getByRole('textbox', { name: 'Class code' }).fill(code)
  await phone.getByRole('button', { name: 'Next' }).click()
}

/** Goes on from the code as a guest: by a name of the class's list, or in a session without a class by a typed one. */
export async function giveName(phone: Page, name: string): Promise<void> {
  const field = phone.getByRole('textbox', { name: 'Your name' })
  await phone.getByRole('button', { name: 'Enter another code' }).waitFor()
  if (!(await field.isVisible())) return phone.getByRole('button', { name }).click()
  await field.fill(name)
  await field.press('Enter')
}

/** Joins as a guest of that name, or without one as the student who is signed in, and waits until the page is in. */
export async function joinClass(phone: Page, schoolUrl: string, code: string, guestName?: string): Promise<void> {
  await enterCode(phone, schoolUrl, code)
  if (guestName) await giveName(phone, guestName)
  await phone.locator('.ov-learner').waitFor()
  await phone.getByText('Loading…').waitFor({ state: 'hidden' })
}

export async function leaveClass(phone: Page): Promise<void> {
  await phone.getByRole('button', { name: 'Exit' }).click()
  await phone.getByRole('button', { name: 'Leave' }).click()
}

/** The widths of the pictures on the card that a learner sees; 0 for one that isn't loaded. */
export function pictureWidths(phone: Page): Promise<number[]> {
  return phone
    .locator('.ov-learner__card img')
    .evaluateAll((pictures) => pictures.map((picture) => (picture as HTMLImageElement).naturalWidth))
}
