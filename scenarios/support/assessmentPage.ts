import type { Locator, Page } from 'playwright-core'
import { button } from './builderPage.ts'

export const summaryOf = (page: Page) => page.getByRole('complementary', { name: 'Assessment Summary' })
export const questionsOn = (page: Page) => page.getByRole('tree', { name: 'Questions' })
export const openQuestion = (page: Page) => page.locator('.ov-assessment-question-container.mod-edit')
export const summaryRow = (page: Page, text: string) => summaryOf(page).getByRole('treeitem').filter({ hasText: text })
export const questionText = (page: Page) => openQuestion(page).getByRole('textbox', { name: 'Question Instructions' })

/** The titles of the sections and the texts of their questions, as the summary lists them. */
export const outlineOn = (page: Page) => summaryOf(page).locator('.ab-summary-row > .ov-cut').allTextContents()

/** Of the open question. An editor that has just got the focus may put its own selection back, and keep the old text. */
export async function replaceText(page: Page, text: string): Promise<void> {
  do await questionText(page).fill(text)
  while ((await questionText(page).textContent()) !== text)
}

/** Fills in the open multiple-choice question; its second option is the correct one. */
export async function writeChoice(page: Page, text: string, options = ['57', '67', '77', '113']): Promise<void> {
  await questionText(page).fill(text)
  for (const [index, option] of options.entries())
    await openQuestion(page)
      .getByRole('textbox', { name: `Option ${'ABCD'[index]}` })
      .fill(option)
  await openQuestion(page).getByRole('checkbox', { name: 'Option B is correct' }).check()
}

export async function writePassage(page: Page, title: string, text: string): Promise<Locator> {
  const panel = page.getByRole('complementary', { name: 'Passages' })
  await button(openQuestion(page), 'Add Passage').click()
  await button(panel, 'Create Passage').click()
  await panel.getByRole('textbox', { name: 'title' }).fill(title)
  await panel.getByRole('textbox', { name: 'Content' }).fill(text)
  await button(panel, 'create').click()
  await button(openQuestion(page), title).waitFor()
  return panel
}

export async function chooseFrom(page: Page, opener: Locator, name: string): Promise<void> {
  await opener.click()
  await page.getByRole('menuitem', { name, exact: true }).click()
}
