/*
 * Runs the capture messages and the filmstrip service against an in-memory shell and a temporary
 * documents folder. The tests share that folder and the list of sent messages, so they depend on
 * their order: the first one leaves the picture that the last can insert. Requests go in through
 * `memory.receive`, and `answer` waits for what comes back.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { stampWindow } from '#common/shell/windowUtils.ts'
import { decodePng, encodePng } from '#host/main/capture/pictures.ts'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { type FilmstripService, registerCaptures } from './captures.ts'

const documents = mkdtempSync(join(tmpdir(), 'documents-'))
const memory = new MemoryShell()
const { shell } = memory
const screen = await encodePng({ width: 40, height: 30, pixels: new Uint8Array(40 * 30 * 4).fill(255) })
const dataUrl = `data:image/png;base64,${screen.toString('base64')}`

// The documents path must be set before registering, as the store fixes its folder when it is
// constructed.
beforeAll(() => {
  shell.app.info.paths.documents = documents
  setApplication({ info: shell.app.info, windows: shell.windows })
  memory.addWindow('wheel', { alwaysOnTop: true })
  memory.addWindow('orvanta', { kind: 'online' })
  registerCaptures(shell, new Desk(shell))
})
afterAll(() => rmSync(documents, { recursive: true }))

/**
 * Waits until a message of that name has been sent, then empties the whole list, so that the next
 * call can't take an old answer for a new one.
 */
async function answer(name: string): Promise<unknown> {
  const isAnswer = ([, sent]: (typeof memory.sent)[number]) => sent === name
  const [, , value] = await vi.waitFor(() => memory.sent.find(isAnswer) ?? expect.fail(`no answer "${name}"`))
  memory.sent.length = 0
  return value
}

async function list(): Promise<FilmstripEntry[]> {
  memory.receive('wheel', 'filmstrip-request')
  return (await answer('filmstrip')) as FilmstripEntry[]
}

// The area would reach from 30 to 55 on a picture 40 wide, so 10 columns remain; its rows, 10 to
// 22, fit within 30.
test('an area is cut at the edge of the screen, and every request is answered', async () => {
  memory.receive('wheel', 'capture-crop', dataUrl, { left: 30, top: 10, width: 25, height: 12 })
  const cropped = String(await answer('capture-cropped'))
  const { width, height } = await decodePng(Buffer.from(cropped.split(',')[1]!, 'base64'))
  expect([width, height]).toEqual([10, 12])
  expect(await list()).toEqual([expect.objectContaining({ type: 'png', data: cropped.split(',')[1] })])

  // This can't be read as a picture, yet the page gets an empty string instead of waiting forever.
  memory.receive('wheel', 'capture-crop', 'data:image/png;base64,AAAA', { left: 0, top: 0, width: 5, height: 5 })
  expect(await answer('capture-cropped')).toBe('')
})

test('only the shell’s own pages keep pictures', async () => {
  const before = await list()
  // Sent first, so a picture wrongly kept for the online page would make the count below two
  // higher.
  memory.receive('orvanta', 'capture-store', dataUrl)
  memory.receive('wheel', 'capture-store', dataUrl)
  await answer('capture-stored')
  expect(await list()).toHaveLength(before.length + 1)
})

test('a picture goes into the lesson on top, when there is one', async () => {
  const filmstrip = memory.service('wheel', 'filmstrip') as FilmstripService
  const [{ filename, path } = expect.fail('no capture')] = await list()
  const heard = memory.hear('local-image-insert')
  await expect(filmstrip.insertInLesson(filename)).rejects.toThrow('No lesson is open')
  memory.addWindow('builder')
  stampWindow('builder')
  await filmstrip.insertInLesson(filename)
  expect(heard).toEqual([[{ filePath: path, windowId: 'builder' }]])
})
