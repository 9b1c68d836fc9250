/*
 * Checks which names are refused on which system, and which path a typed name leads to in a real
 * temporary folder. The platform is handed in, so the cases for Windows run elsewhere too.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { dialogTexts as texts } from '../../dialogQuestions.ts'
import { describeNewFile, refuseName } from './fileNames.ts'

// The Thai letter takes three bytes: 80 of them and the ending make 244, which fits into 255,
// while 90 make 274.
test.each([
  ['Fractions 1/2.ovl', 'linux', 'A file name can’t contain /'],
  ['What is 1:2?.ovl', 'linux', undefined],
  ['What is 1:2?.ovl', 'win32', 'A file name can’t contain : ?'],
  ['con.ovl', 'win32', texts.impossibleName],
  ['..', 'linux', texts.impossibleName],
  [`${'เ'.repeat(80)}.ovl`, 'linux', undefined],
  [`${'เ'.repeat(90)}.ovl`, 'linux', texts.longName],
] as const)('"%s" on %s is refused with %s', (name, platform, refusal) => {
  expect(refuseName(name, texts, platform)).toBe(refusal)
})

test('a name that is typed without its ending finds the file that it would replace, and replaces no folder', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'names-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'Geometry.ovl')
  writeFileSync(file, '')
  const filters = [{ name: 'Lessons', extensions: ['ovl'] }]
  expect(await describeNewFile(folder, ' Geometry ', filters, texts)).toEqual({ path: file, isThere: true })
  // The typed "Maths" gets its ending first and so meets this folder, which no file can replace.
  mkdirSync(join(folder, 'Maths.ovl'))
  expect(await describeNewFile(folder, 'Maths', filters, texts)).toMatchObject({ refusal: texts.impossibleName })
})
