import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { StorySchool } from './StorySchool.ts'

/** The ids of a delivery by its title, and those of its responses. */
export function deliveryOf({ db }: StorySchool, title: string) {
  const { id } = db.one<{ id: string }>('SELECT id FROM assignment_tracker WHERE title = ?', title)!
  const sql = `SELECT response.id FROM assignment_response response JOIN account ON account.id = account_id
               WHERE tracker_id = ? AND login = ?`
  return { id, responseOf: (login: string) => db.one<{ id: string }>(sql, id, login)!.id }
}

/** What a person does in the builder, on a response's page and on the scoring page. */
export function assignmentPageOf(page: Page) {
  const tree = page.getByRole('tree').first()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const dialog = page.getByRole('alertdialog')
  return {
    tree,
    button,
    dialog,
    field: (name: string) => page.getByRole('textbox', { name, exact: true }),
    heading: (name: string) => page.getByRole('heading', { name, exact: true }),
    row: (name: string) => tree.locator('.ov-response-row').filter({ hasText: name }),
    async answer(name: string) {
      await dialog.getByRole('button', { name, exact: true }).click()
      await dialog.waitFor({ state: 'detached' })
    },
    /** A phone shows the tree or the panel. */
    async open(name: string) {
      if (await button('Contents').isVisible()) await button('Contents').click()
      await tree.getByText(name, { exact: true }).click()
    },
    /** Goes down these folders of the open chooser, and selects the last name. */
    async pick(...names: string[]) {
      const chooser = page.locator('.ov-prompted-panel').last()
      for (const name of names)
        await chooser
          .getByRole('option')
          .filter({ has: page.getByText(name, { exact: true }) })
          .click()
      await chooser.getByRole('button', { name: 'Select', exact: true }).click()
    },
    async save() {
      await button('Save').first().click()
      await expect.poll(() => button('Save').first().isDisabled()).toBe(true)
    },
    /** The cells of the exported file, by student. */
    async exported(): Promise<Record<string, { group?: string; status?: string; score?: string }>> {
      const [download] = await Promise.all([page.waitForEvent('download'), button('Export').click()])
      const text = Buffer.concat(await (await download.createReadStream()).toArray()).toString()
      const rows = text.split(/\r?\n/).map((line) => line.replaceAll('"', '').split(','))
      return Object.fromEntries(rows.map(([name, group, status, , , score]) => [name, { group, status, score }]))
    },
  }
}
