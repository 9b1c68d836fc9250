import type { Page } from 'playwright-core'
import { button, menuItem } from './builderPage.ts'

/** The text field of a table's cell. Rows count from 1. */
export const cellOf = (page: Page, column: string, row: number) =>
  page.getByRole('textbox', { name: `${column}, row ${row}`, exact: true })

/** Types the rows, one text for each of the columns. */
export async function fillRows(page: Page, columns: string[], rows: string[][]): Promise<void> {
  for (const [index, texts] of rows.entries()) {
    for (const [place, text] of texts.entries()) await cellOf(page, columns[place]!, index + 1).fill(text)
  }
}

export const textsOfTable = (page: Page): Promise<string[]> =>
  page
    .locator('.ov-dataset')
    .getByRole('textbox')
    .evaluateAll((fields: HTMLInputElement[]) => fields.map(({ value }) => value).filter(Boolean))

/** 0 for one that isn't loaded. */
export const widthsOfCellPictures = (page: Page): Promise<number[]> =>
  page
    .locator('.ov-dataset img')
    .evaluateAll((pictures: HTMLImageElement[]) => pictures.map(({ naturalWidth }) => naturalWidth))

export async function changeGame(page: Page, title: string): Promise<void> {
  await button(page, 'Change Activity').click()
  await chooseGame(page, title)
}

/** In the window that a new activity begins with. */
export async function chooseGame(page: Page, title: string): Promise<void> {
  await page.getByRole('dialog').getByRole('button', { name: title }).click()
  await page.getByRole('heading', { name: title, exact: true }).waitFor()
}

export async function chooseInBuilderMenu(page: Page, entry: string): Promise<void> {
  await button(page, 'Open menu').click()
  await menuItem(page, entry).click()
  await page.locator('[role=menu]').waitFor({ state: 'detached' })
}
