/*
 * Wraps the setup page in locators and steps that go by visible names, and adds the two steps of
 * getting in: signing in and accepting the terms. Those two end with a click and don't wait for
 * its outcome, so the caller has to wait for what comes next.
 */
import type { Page } from 'playwright-core'

/** The setup page, by what an administrator sees and presses. */
export function setupOf(page: Page) {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const field = (label: string) => page.getByLabel(label, { exact: true }).locator('visible=true')
  // Part of a title is enough, in upper or lower case, so a short text can match several rows, and
  // a click on them would then fail.
  const row = (text: string) => page.locator('.module-middle-column .item-info-title:visible').filter({ hasText: text })
  return {
    button,
    field,
    row,
    details: page.locator('.module-right-column:visible'),
    heading: (name: string | RegExp) => page.getByRole('heading', { name }).first().waitFor(),
    open: (name: string) => page.getByRole('tree').getByText(name, { exact: true }).click(),
    async create(entry: string) {
      await button('New').click()
      await page.getByRole('menuitem', { name: entry }).click()
    },
    async choose(label: string, option: string) {
      const choice = page.getByRole('combobox', { name: label, exact: true })
      // A list closes when its panel scrolls.
      await choice.evaluate((input) => {
        input.scrollIntoView({ block: 'center' })
        // The browser reports a scroll with its next frame. After two frames that is over, and
        // can't close the list opened below.
        return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
      })
      await choice.fill(option)
      await page.getByRole('option', { name: option }).click()
      await page.keyboard.press('Tab')
      // The next choice opens its list as it gets the focus.
      await page.locator(':focus').blur()
    },
    /** The box itself is hidden behind its picture. */
    tick: (label: string) => page.locator('.ov-check:visible').getByText(label, { exact: true }).click(),
  }
}

export async function signInAs(page: Page, name: string, password: string): Promise<void> {
  await page.getByLabel('User name').fill(name)
  // Without the exact match, any longer label holding this word would fit too.
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
}

export async function acceptTerms(page: Page): Promise<void> {
  const dialog = page.getByRole('dialog', { name: 'Terms and conditions' })
  await dialog.getByRole('checkbox').check()
  await dialog.getByRole('button', { name: 'Accept' }).click()
}
