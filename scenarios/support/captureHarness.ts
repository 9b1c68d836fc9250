/*
 * Adds to the shell's scenario a documents folder and a way to open windows of other programs,
 * which are ended after the story.
 */
import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { openOtherProgram } from './otherProgram.ts'
import { openPanel, shellScenario } from './shellHarness.ts'

export { expect } from 'vitest'

/** A story of what the teacher captures from the windows of other programs. */
export const captureScenario = shellScenario
  .extend('documents', ({ dataFolder }) => join(dataFolder, 'Documents/OrvantaDesktop'))
  .extend('openWindow', async ({ display }, { onCleanup }) => {
    // Filled as the story opens windows; the cleanup reads it only at the end, so it can be
    // registered beforehand.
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

export async function openCapturePanel(wheel: Page): Promise<Page> {
  await openPanel(wheel, 'Screenshot')
  await wheel.getByRole('heading', { name: 'Capture', exact: true }).waitFor()
  return wheel
}

/** The files in the captures folder, newest first. */
export function captures(folder: string): string[] {
  // Before the folder exists there are simply no captures, so a story can poll from the start.
  if (!existsSync(folder)) return []
  // The order comes from the names alone, so it is by age only while later captures get names that
  // sort higher.
  return readdirSync(folder)
    .filter((name) => !name.endsWith('.part'))
    .sort()
    .reverse()
    .map((name) => join(folder, name))
}
