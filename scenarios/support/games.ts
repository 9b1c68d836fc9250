import type { Locator, Page } from 'playwright-core'
import { convertFromBuilder } from '#activities/document/builderForm.ts'
import type { BuilderBlob, DatasetCell } from '#activities/document/LearningActivity.ts'
import { encodeToDB } from '#activities/document/records.ts'
import { askSchool } from './stagePage.ts'
import { tap } from './touch.ts'

/** Saves an activity for whoever is signed in on the page; a text stands for a cell with that text. The answer is its id. */
export async function storeActivity(page: Page, type: string, rows: (string | DatasetCell)[][], blob?: BuilderBlob) {
  const content = rows.map((row) => row.map((cell) => (typeof cell === 'string' ? { text: cell } : cell)))
  const record = encodeToDB(convertFromBuilder({ type, name: 'A game', blob: { ...blob, content } }))
  return (await askSchool<{ id: string }>(page, '/learningActivity', record)).id
}

export async function openPlayer(page: Page, id: string): Promise<void> {
  await page.goto(new URL(`/orvanta/#!/activity-player/${id}`, page.url()).href)
}

export const gameOn = (page: Page): Locator => page.locator('.ov-game-stage')

export const gameButton = (page: Page, name: string): Locator =>
  gameOn(page).getByRole('button', { name, exact: true, disabled: false })

/** Waits until a prompt has stopped bouncing: between two bounces it seems to be at rest. */
export async function promptAtRest(page: Page): Promise<void> {
  await gameOn(page).locator('[role=dialog][style*="translate(0px, 0px)"]').filter({ visible: true }).waitFor()
}

/** Presses the button of the prompt that is dropping in. */
export async function answerPrompt(page: Page, name: string, how: 'click' | 'tap' = 'click'): Promise<void> {
  await promptAtRest(page)
  if (how === 'tap') await tap(page, gameButton(page, name))
  else await gameButton(page, name).click()
  await gameButton(page, name).waitFor({ state: 'hidden' })
}
