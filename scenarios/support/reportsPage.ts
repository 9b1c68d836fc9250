/*
 * Binds what a scenario does with the reports to one page, as an object of steps for choosing,
 * searching, typing dates and reading results. The steps keep no state of their own, so each acts
 * on whatever the page shows at that moment.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, findBarriers, takePicture } from './harness.ts'

/** What a person does on the pages of the reports. */
export function reportsOf(page: Page) {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const choose = async (list: string, option: string) => {
    // The name alone also matches longer button names that hold it; the attribute leaves only
    // buttons that open a list.
    await page.getByRole('button', { name: list }).and(page.locator('[aria-haspopup="listbox"]')).click()
    await page.getByRole('option', { name: option }).click()
  }
  return {
    page,
    button,
    choose,
    run: (kind: string) => page.getByRole('heading', { name: kind, level: 2 }).click(),
    async search(field: Locator, text: string, option: string) {
      await field.pressSequentially(text)
      await page.getByRole('option', { name: option }).click()
      // An option looked up by the next step could otherwise still be found in this list.
      await page.getByRole('listbox').waitFor({ state: 'detached' })
    },
    /** Month and day of its first and last day, in 2027. */
    async typeRange(group: string, ...days: string[]) {
      const months = page.getByRole('group', { name: group, exact: true }).getByRole('spinbutton', { name: /month/ })
      for (const [place, day] of days.entries()) {
        await months.nth(place).focus()
        // Only the month gets the focus, so the digits must carry on into day and year by
        // themselves: '0301' is typed as 03012027.
        await page.keyboard.type(`${day}2027`)
      }
    },
    rowsOf: (table: string) =>
      page
        .getByRole('table', { name: table, exact: true })
        .locator('tbody tr')
        .evaluateAll((rows) =>
          rows.map((row) => [...row.children].map((cell) => (cell.querySelector('b') ?? cell).textContent).join(' ')),
        ),
    pie: () => page.locator('.recharts-pie-label-text').allTextContents(),
    async look(name: string) {
      await takePicture(page, `reports/${name}`)
      expect(await findBarriers(page)).toEqual([])
    },
  }
}
