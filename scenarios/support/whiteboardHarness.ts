/*
 * Sets up scenarios of the whiteboard shell and gives them their common steps. The two fixtures
 * build on each other: one makes a folder among the shell's data, the next opens a school and puts
 * its address in the environment. The page functions work on a wheel or whiteboard that the test
 * hands them, and signing in begins with a press on the wheel. The readers at the end look at the
 * disk instead, where a missing folder counts as an empty one.
 */
import { existsSync, readdirSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { vi } from 'vitest'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import type { Stroke } from '#common/shell/recognition/strokes.ts'
import { button } from './builderPage.ts'
import { PASSWORD, StorySchool } from './StorySchool.ts'
import { expect, shellScenario } from './shellHarness.ts'

export const whiteboardScenario = shellScenario.extend('documents', async ({ dataFolder }) => {
  const folder = join(dataFolder, 'Documents')
  await mkdir(folder)
  return folder
})

/** The same with a school, which the shell proposes for the sign-in. */
export const schoolScenario = whiteboardScenario.extend('school', async ({ task: _ }, { onCleanup }) => {
  const school = await StorySchool.open({ write: () => {} })
  vi.stubEnv('ORVANTA_TENANT', school.url)
  // Runs after a failed test too, so that the address of a closed school doesn't reach the next
  // one.
  onCleanup(async () => {
    vi.unstubAllEnvs()
    await school.close()
  })
  return school
})

export const WHITEBOARD = /lesson-whiteboard/

/** Presses an item of the wheel, whether its ring is open or not. Pen and Whiteboard are dim until their page stands. */
export async function pressOnWheel(wheel: Page, name: string): Promise<void> {
  const item = wheel.getByRole('menuitem', { name, exact: true })
  const hub = wheel.getByRole('button', { name: 'Open the wheel' })
  // `isVisible` below answers at once. Without this wait it would say no on a wheel that is still
  // loading, and the ring would stay closed.
  await hub.or(item).first().waitFor()
  if (await hub.isVisible()) await hub.click()
  await item.waitFor()
  if (name === 'Pen' || name === 'Whiteboard')
    await expect.poll(() => item.locator('.dim').count(), { timeout: 30_000 }).toBe(0)
  await item.click()
}

/** Signs the demo's teacher in on the way to an item that needs it, as far as the list of classes. */
export async function signInFor(wheel: Page, name: string): Promise<void> {
  await pressOnWheel(wheel, name)
  // Nothing is typed before Save, so the school's address has to be proposed already.
  await button(wheel, 'Sign in').click()
  await button(wheel, 'Save').click()
  await wheel.getByLabel('User name').fill('teacher')
  await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
  await button(wheel, 'Sign in').click()
  await wheel.getByText('Maths 5B').waitFor()
}

export async function drawStrokes(page: Page, ...strokes: Stroke[]): Promise<void> {
  for (const [start, ...rest] of strokes) {
    // The way to the first point is made with the button up and leaves no ink. A stroke of one
    // point is a press on the spot; one without points fails here.
    await page.mouse.move(...start!)
    await page.mouse.down()
    for (const point of rest) await page.mouse.move(...point)
    await page.mouse.up()
  }
}

export async function leaveWhiteboard(whiteboard: Page): Promise<void> {
  await button(whiteboard, 'Exit').click()
  await whiteboard.getByRole('menuitem', { name: 'Exit Whiteboard' }).click()
}

export const namesIn = (folder: string): string[] => (existsSync(folder) ? readdirSync(folder).sort() : [])

export const workingCopies = (dataFolder: string): string[] => namesIn(join(dataFolder, 'lessons', 'extracted'))

interface LessonFile {
  lesson: LessonDocument
  resources: object[]
  /** The folders in which these lie. */
  folders: string[]
}

export async function readLessonFile(file: string): Promise<LessonFile> {
  const folder = `${file}-unpacked`
  await ArchiveService.extractZip(file, folder)
  // The archive's content lies in a folder of its own, taken to be the first name in sorted order.
  const root = join(folder, namesIn(folder)[0]!)
  const read = async (...path: string[]) => JSON.parse(await readFile(join(root, ...path), 'utf8'))
  // The metadata is a list, and its last entry names the folder of the lesson.
  const { id } = (await read('metadata.json')).at(-1)
  const [lesson, resources] = [await read(id, 'json', 'lesson.json'), await read(id, 'json', 'resources.json')]
  return { lesson, resources, folders: namesIn(join(root, id, 'resource')) }
}
