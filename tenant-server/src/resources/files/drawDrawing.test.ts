/*
 * Asks a test server for SVG files, as a page shows them and as thumbnails. Here `runProgram`
 * gives `null` when the command allows fewer than `WORK` seconds, and draws for real otherwise, so
 * that the limit decides and not the speed of the computer.
 */
import { expect, test, vi } from 'vitest'
import { startTestServer } from '../../testServer.ts'
import { idOf } from '../classes/testClasses.ts'
import type { runProgram } from '../conversions/programs.ts'

/** Seconds that each of the drawings takes on the school's computer. */
const WORK = 9

vi.mock('../conversions/programs.ts', async (load) => {
  const programs = await load<{ runProgram: typeof runProgram }>()
  const run: typeof runProgram = async (program, values, ...others) => {
    const allowed = Number(/ulimit -t (\d+)/.exec(values.join(' '))?.[1])
    return allowed < WORK ? null : programs.runProgram(program, values, ...others)
  }
  return { ...programs, runProgram: run }
})

test.skipIf(process.platform === 'win32')('only a teacher’s map may take as long as its length explains', async () => {
  const { db, files, signIn } = await startTestServer()
  const show = async (login: 'teacher' | 'student1', length: number) => {
    const ask = await signIn(login)
    // The spaces bring the file to its length: 3,000,000 bytes / 300,000 allow a map 10 seconds,
    // enough for 9, while 1000 bytes leave the usual 5. The login gives each person's file its own
    // hash, so that they share neither a picture nor a failure.
    const land = `<path d="M0 0h9v9z" stroke-dasharray="2"/><!--${login}${' '.repeat(length)}-->`
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 50">${land}</svg>`
    const { id } = files.add(drawing, { type: 'image/svg+xml', name: 'map.svg', ownerId: idOf(db, login) })
    const path = `/resource/downloadResourceFile?resourceId=${id}`
    const shown = await ask.download(path, { Accept: 'image/webp,*/*;q=0.8' })
    const small = await ask.download(`${path}&resourceFileType=THUMBNAIL`)
    return [shown, small].map(({ status, headers }) => (status === 200 ? headers.get('content-type') : status))
  }
  expect(await show('teacher', 3_000_000)).toEqual(['image/webp', 'image/webp'])
  expect(await show('teacher', 1000)).toEqual([400, 400])
  expect(await show('student1', 3_000_000)).toEqual([400, 400])
})
