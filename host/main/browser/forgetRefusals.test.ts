/*
 * Runs `forgetRefusals` on a real file in a temporary folder and compares the whole of the JSON
 * before and after.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { forgetRefusals } from './forgetRefusals.ts'

test('a refused camera may be asked for again, and all else stays as the teacher has set it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'preferences-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'Preferences')
  const allowed = { 'https://hill.example:443,*': { setting: 1 } }
  const write = (camera: object) => ({
    browser: { custom_chrome_frame: false },
    profile: {
      content_settings: { exceptions: { media_stream_camera: camera, notifications: { 'x,*': { setting: 2 } } } },
    },
  })
  // Two sites go in: hill with setting 1, lake with 2. Lake's entry alone must go; the refusal
  // under `notifications` has a 2 as well, but stays, since just the camera and microphone lists
  // are gone through.
  writeFileSync(file, JSON.stringify(write({ ...allowed, 'https://lake.example:443,*': { setting: 2 } })))
  await forgetRefusals(file)
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(write(allowed))
})
