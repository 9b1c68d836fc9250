import type { Locator, Page } from 'playwright-core'
import { button } from './builderPage.ts'

/** The parts of an item bank's page, as a story looks for them. A flyout hides the rest from roles. */
export function bankOf(page: Page) {
  const tree = page.locator('.ov-bank__tree')
  const stage = page.getByRole('main')
  const row = (text: string) => tree.locator('.bank-list-item').filter({ hasText: text })
  /** The editor itself, never the plain field that stands in for it. */
  const text = (name: string) => stage.getByRole('textbox', { name, exact: true }).and(page.locator('.ProseMirror'))
  const untilStatus = (status: string) =>
    page.locator('.ov-builder-header').getByText(status, { exact: true }).waitFor()
  return {
    ...{ tree, stage, row, text, untilStatus },
    field: (name: string) => stage.getByRole('textbox', { name, exact: true }),
    texts: () => tree.locator('.ov-bank-line > :first-child').allTextContents(),
    untilCount: (count: string) => tree.getByText(count, { exact: true }).waitFor(),
    flyout: (name: string) => page.getByRole('dialog', { name, exact: true }),
    write: (name: string, words: string) => replace(text(name), words),
    async choose(words: string) {
      await row(words).click()
      await row(words).and(page.locator('[aria-current]')).waitFor({ state: 'attached' })
    },
    async add(type: string) {
      await button(tree, 'Add').click()
      await button(page.getByRole('dialog'), type).click()
      await tree.locator('.ov-bank__new').getByTitle(type).waitFor({ state: 'attached' })
    },
    async addBy(way: string) {
      await button(tree, 'More ways to add').click()
      await page.getByRole('menuitem', { name: way }).click()
    },
    async save() {
      await button(stage, 'Save').click()
      await untilStatus('Saved')
    },
    async pick(name: string, entry: string) {
      await stage.getByRole('button', { name: new RegExp(name) }).click()
      await page.getByRole('option', { name: entry, exact: true }).click()
      await page.getByRole('listbox').waitFor({ state: 'detached' })
    },
  }
}

/** An editor that has just got the focus may put its own selection back, and keep the old text. */
async function replace(editor: Locator, words: string): Promise<void> {
  do await editor.fill(words)
  while ((await editor.textContent()) !== words)
}
