/*
 * Feeds three downloads with one suggested name to Downloads and checks that three files remain,
 * each with its own text. The test plays the browser: it announces each guid, writes a file under
 * that guid, and only then reports completion.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { DevToolsSession } from '../browser/DevTools.ts'
import { Downloads } from './Downloads.ts'

test('files of one name that arrive at the same time are all kept', async () => {
  const home = await mkdtemp(join(tmpdir(), 'home-'))
  onTestFinished(async () => {
    vi.unstubAllEnvs()
    await rm(home, { recursive: true })
  })
  // The page has no download folder set, so the files go among the user's downloads; homedir()
  // follows HOME or USERPROFILE.
  for (const name of ['HOME', 'USERPROFILE', 'XDG_CONFIG_HOME', 'APPDATA']) vi.stubEnv(name, home)
  const kept: string[] = []
  const page = { takeDownload: () => page, downloaded: ({ path }: { path: string }) => kept.push(path) }
  const downloads = new Downloads(join(home, 'arrivals'), {} as never, () => page as never)
  await downloads.prepare()
  const browser: DevToolsSession = new DevToolsSession(
    async () => ({}) as never,
    () => browser,
  )
  downloads.watch(browser)
  const students = ['Ann', 'Ben', 'Cem']
  for (const guid of students)
    browser.receive('Browser.downloadWillBegin', { frameId: '', guid, suggestedFilename: 'essay.txt' })
  await Promise.all(students.map((guid) => writeFile(join(home, 'arrivals', guid), guid)))
  // Nothing is awaited between these, so the three moves overlap and have to take turns in finding
  // a free path.
  for (const guid of students) browser.receive('Browser.downloadProgress', { guid, state: 'completed' })
  await vi.waitUntil(() => kept.length === students.length)
  const texts = await Promise.all(kept.map((path) => readFile(path, 'utf8')))
  expect(texts.sort()).toEqual(students)
})
