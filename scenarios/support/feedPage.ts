/*
 * Finds the parts of a feed and does the small actions that stories repeat there. Locators search
 * only when they are used, so `feedOf` can be called before the feed has appeared.
 */
import type { Locator, Page } from 'playwright-core'
import type { StorySchool } from './StorySchool.ts'

/**
 * The id is looked up by the class's code, and a school without that class makes this throw.
 */
export const mathsRoute = ({ db }: StorySchool) =>
  `section/${db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id}`

/** What a person does in a feed. */
export function feedOf(page: Page) {
  const button = (name: string, within: Locator | Page = page) => within.getByRole('button', { name, exact: true })
  const editor = page.locator('.ov-feed .ov-post-input')
  return {
    button,
    editor,
    message: editor.getByRole('textbox', { name: 'Type your message here…' }),
    // Matches any article that contains the words, so they should occur in one post only.
    post: (words: string) => page.getByRole('article').filter({ hasText: words }),
    attachment: (within: Locator, title: string) => within.locator('.ov-attachment__main').filter({ hasText: title }),
    attach: (files: { name: string; buffer: Buffer }[]) =>
      editor.locator('input[type=file]').setInputFiles(files.map((file) => ({ ...file, mimeType: '' }))),
    /** The menu takes a moment to close. */
    async choose(menu: Locator, entry: string) {
      await menu.click()
      // The entry is looked for in the popover, not within the button that opened it.
      await button(entry, page.locator('.ov-popover-menu')).click()
      await page.locator('.ov-popover-menu').waitFor({ state: 'detached' })
    },
    async comment(within: Locator, text: string) {
      await within.getByRole('textbox', { name: 'Add a comment…' }).fill(text)
      await button('Comment', within).click()
    },
  }
}
