/*
 * Shared ground for scenarios about capturing: captureScenario adds the captures folder and a way
 * to open other programs' windows to the shell scenario, and the functions lead to the capture
 * panel, take pictures and list the files.
 */
import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import type { Display } from './display.ts'
import { openOtherProgram } from './otherProgram.ts'
import { shellScenario } from './shellHarness.ts'

export { expect } from 'vitest'

export const patience = { timeout: 20_000 }

/** A story of what the teacher captures from the windows of other programs. */
export const captureScenario = shellScenario
  .extend('documents', ({ dataFolder }) => join(dataFolder, 'Documents/OrvantaDesktop'))
  .extend('openWindow', async ({ display }, { onCleanup }) => {
    const ends: Array<() => Promise<void>> = []
    onCleanup(async () => {
      for (const end of ends) await end()
    })
    return async (html: string) => {
      const { page, end } = await openOtherProgram(display, html)
      ends.push(end)
      return page
    }
  })

/** What slides or fades has come to rest. */
export async function takePicture(display: Display, page: Page, name: string): Promise<void> {
  await page.evaluate(() => {
    // Animations without an end are left out, as their finished promise would never resolve. A
    // cancelled one rejects, which allSettled puts up with.
    const ending = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    return Promise.allSettled(ending.map(({ finished }) => finished))
  })
  await display.takePicture(name)
}

export async function openPanel(wheel: Page): Promise<Page> {
  await wheel.getByRole('button', { name: 'Open the wheel' }).click()
  await wheel.getByRole('menuitem', { name: 'Screenshot' }).click()
  await wheel.getByRole('heading', { name: 'Capture', exact: true }).waitFor()
  return wheel
}

/** The files in the captures folder, newest first. */
export function captures(folder: string): string[] {
  if (!existsSync(folder)) return []
  // File names are compared as text, so the order is by age as long as later names sort higher.
  // Recordings still being written end in .part and are skipped.
  return readdirSync(folder)
    .filter((name) => !name.endsWith('.part'))
    .sort()
    .reverse()
    .map((name) => join(folder, name))
}
