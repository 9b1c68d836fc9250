import type { Page } from 'playwright-core'

/** The parts of the drive page, as a story looks for them. */
export function driveOf(page: Page) {
  const list = page.getByRole('listbox', { name: 'Resources' })
  const details = page.getByRole('region', { name: 'Details' })
  const row = (name: string) => list.getByRole('option').filter({ has: page.getByText(name, { exact: true }) })
  const choose = async (name: string | RegExp) => {
    await page.getByRole('menuitem', { name, exact: true }).click()
    // Until the menu has gone, its button would only close it.
    await page.locator('[role=menu]').waitFor({ state: 'detached' })
  }
  return {
    details,
    row,
    names: () => list.locator('.ov-resource-row__name').allInnerTexts(),
    crumbs: () => page.getByRole('navigation', { name: 'Path' }).first().locator('button, b').allInnerTexts(),
    folder: (name: string) => page.getByRole('tree').getByText(name, { exact: true }),
    async create(entry: string) {
      await page.getByRole('button', { name: 'New', exact: true }).click()
      await choose(entry)
    },
    /** Selects a row and waits for its details. */
    async select(name: string) {
      await row(name).locator('small').first().click()
      await details.getByRole('heading', { name, exact: true }).waitFor()
    },
    /** Chooses from the menu of what is selected. */
    async act(action: string | RegExp) {
      await details.getByRole('button', { name: 'More options' }).click()
      await choose(action)
    },
  }
}
