/*
 * Runs `preparePreferences` on real files in temporary folders: one that can be parsed and loses a
 * refusal, and one cut off in the middle, which is replaced as a whole.
 */
import { linkSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { preparePreferences } from './preparePreferences.ts'
import { firstPreferences } from './switches.ts'

test('a refused camera may be asked for again, and all else stays as the teacher has set it', async () => {
  const file = newFile()
  const allowed = { 'https://hill.example:443,*': { setting: 1 } }
  const write = (camera: object) => ({
    browser: { custom_chrome_frame: false },
    profile: {
      content_settings: { exceptions: { media_stream_camera: camera, notifications: { 'x,*': { setting: 2 } } } },
    },
  })
  writeFileSync(file, JSON.stringify(write({ ...allowed, 'https://lake.example:443,*': { setting: 2 } })))
  // A second name for the same file on disk. Writing in place would change what both names show;
  // putting a new file under the first name leaves the old text, with lake in it, under `.before`.
  linkSync(file, `${file}.before`)
  await preparePreferences(file)
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(write(allowed))
  // A computer that fails meanwhile must find one of them whole.
  expect(readFileSync(`${file}.before`, 'utf8')).toContain('lake')
})

test('a profile whose settings were written only half gets those of a new one', async () => {
  const file = newFile()
  // `JSON.parse` throws a SyntaxError at this, which counts like a missing file.
  writeFileSync(file, '{"browser":{"custom_chro')
  await preparePreferences(file)
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(firstPreferences)
})

/**
 * Gives a path in a fresh folder, not a file: the test writes that itself.
 */
function newFile(): string {
  const folder = mkdtempSync(join(tmpdir(), 'preferences-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return join(folder, 'Preferences')
}
