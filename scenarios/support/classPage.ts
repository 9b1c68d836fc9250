import type { Page } from 'playwright-core'

/** What a person does on the class page. */
export function classPageOf(page: Page) {
  const tree = page.locator('.ov-class-tree')
  const node = (name: string, within = tree) => within.getByTitle(name, { exact: true }).filter({ visible: true })
  const branchOf = (name: string) =>
    tree
      .getByRole('treeitem')
      .filter({ has: page.getByTitle(name, { exact: true }) })
      .first()
  const heading = (name: string) => page.getByRole('heading', { level: 1, name, exact: true })
  return {
    tree,
    node,
    heading,
    detail: page.locator('.module-right-column'),
    panel: page.locator('.ov-prompted-panel').last(),
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    answer: (name: string) => page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click(),
    roster: () => page.getByRole('list', { name: 'Students' }).locator('bdi').allInnerTexts(),
    /** Selects a class, and then one of its folders. */
    async open(className: string, folder?: string) {
      await node(className).click()
      await heading(className).waitFor()
      if (!folder) return
      // A phone shows the tree or the view.
      if (!(await tree.isVisible())) await page.locator('.ov-module-layout__back').click()
      await node(folder, branchOf(className)).click()
      await heading(folder).waitFor()
    },
    /** One of a panel's rarer actions. Its menu takes a moment to close. */
    async choose(action: string) {
      await page.getByRole('button', { name: 'More options' }).click()
      await page.getByRole('menuitem', { name: action }).click()
      await page.getByRole('menu', { includeHidden: true }).waitFor({ state: 'hidden' })
    },
    async act(className: string, action: string) {
      await page.getByRole('button', { name: `More for ${className}`, exact: true }).click()
      await page.getByRole('menuitem', { name: action }).click()
    },
  }
}
