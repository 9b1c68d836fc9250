/*
 * Runs `readCardPicture` on real files in a temporary home, where only `lessons` and a folder that
 * doesn't exist are allowed. The first picture comes back as a data address, and the names in the
 * table must be refused with one and the same message.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { readCardPicture } from './cardPictures.ts'

const home = mkdtempSync(join(tmpdir(), 'card-pictures-'))
afterAll(() => rmSync(home, { recursive: true }))
// Both names begin with `lessons`, so a comparison of bare prefixes without the separator would
// let the second folder through.
for (const folder of ['lessons', 'lessons-private']) mkdirSync(join(home, folder))
for (const file of ['lessons/a b.JPG', 'lessons/marks.json', 'lessons-private/me.png'])
  writeFileSync(join(home, file), 'hi')
// The link lies in the allowed folder and its target doesn't: only the resolved path shows that.
symlinkSync(join(home, 'lessons-private/me.png'), join(home, 'lessons/link.png'))

const read = (name: string) =>
  readCardPicture(`${pathToFileURL(home)}/${name}`, [join(home, 'none'), join(home, 'lessons')])

test('a lesson’s own picture is given with its type', async () => {
  expect(await read('lessons/a%20b.JPG')).toBe('data:image/jpeg;base64,aGk=')
})

test.each([
  ...['lessons/marks.json', 'lessons-private/me.png', 'lessons/../lessons-private/me.png', 'lessons/link.png'],
  // It isn't even looked for.
  'elsewhere/none.png',
])('%s stays where it is', (name) => expect(read(name)).rejects.toThrow('no picture of a lesson'))
