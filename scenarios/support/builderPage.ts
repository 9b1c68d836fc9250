/*
 * Finds and operates the parts of the lesson builder by their accessible names, and makes
 * components for a story to put on its cards. The functions that open menus and panels build on
 * the exact-name locators, so a renamed label breaks them here.
 */
import type { Locator, Page } from 'playwright-core'
import type { ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { openRoute } from './stagePage.ts'

export const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true })
export const menuItem = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true })
export const panelOn = (page: Page) => page.locator('.ov-builder-panels')
export const carouselOn = (page: Page) => page.getByRole('navigation', { name: 'Cards' })
/**
 * The exact name matters: a loose "Card 1" would also find "Card 10".
 */
export const thumbnail = (page: Page, number: number) => button(carouselOn(page), `Card ${number}`)

export const openBuilder = (page: Page, lessonId: string) => openRoute(page, `planner/${lessonId}`)
export const untilSaved = (page: Page) => page.getByRole('banner').getByText('Saved', { exact: true }).waitFor()

export async function openPanel(page: Page, name: string): Promise<Locator> {
  await button(page, 'Open menu').click()
  await menuItem(page, name).click()
  await panelOn(page).getByRole('heading', { name }).waitFor()
  // This locator finds the panel area anew at each use, so it follows whichever panel is open
  // later.
  return panelOn(page)
}

export async function openCardMenu(page: Page, number: number): Promise<void> {
  await thumbnail(page, number).hover()
  await button(page, `Options: Card ${number}`).click()
}

/** From the menu of what is selected on the stage. */
export async function chooseForSelection(page: Page, ...names: string[]): Promise<void> {
  await button(page, 'More actions').click()
  // Each name is clicked in turn, so several names lead down through submenus. A name matches by
  // its beginning and is read as a pattern, so characters such as "(" need escaping.
  for (const name of names) await page.getByRole('menuitem', { name: new RegExp(`^${name}`) }).click()
}

/**
 * The given styles come last and replace the defaults: `{ width: 40 }` gives 40 by 60. There is no
 * default position.
 */
export const shape = (id: string, url: string, styles: ComponentStyles): NewComponent => ({
  id,
  type: 'shape',
  blob: { url },
  styles: { width: 100, height: 60, fill: '#f2a93b', stroke: '#22202e', strokeWidth: 3, ...styles },
})

/**
 * The words go into the paragraph as HTML, so "<" or "&" must come escaped.
 */
export const text = (id: string, words: string, styles: ComponentStyles = {}): NewComponent => ({
  id,
  type: 'text',
  blob: { content: `<p>${words}</p>` },
  styles: { left: 60, top: 460, width: 300, height: 60, ...styles },
})
