/*
 * Checks `readZip` against archives that `zipStream` has packed: whole ones over a round trip
 * through the server, and ones spoilt byte by byte. The last test looks at the process's open
 * files, since a stream left unread could keep its file open unnoticed.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { readdirSync, readlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { zipStream } from '#common/files/zipStream.ts'
import { resource } from '../http/resource.ts'
import { formWith, startTestServer, temporaryFolder } from '../testServer.ts'
import { readZip } from './readZip.ts'
import { zipAnswer } from './zipAnswer.ts'

/**
 * Begins an entry's record in the directory at the archive's end. Counted from here, the checksum
 * is at byte 16, the unpacked size at 24 and the file name at 46.
 */
const CENTRAL_RECORD = Buffer.from('PK\x01\x02', 'latin1')

test('what is exported can be imported again', async () => {
  const picture = join(temporaryFolder(), 'picture')
  writeFileSync(picture, 'pixels')
  // A buffer is packed as content, while a string is the path of a file to read. The name with "ë"
  // shows that names beyond ASCII survive.
  const entries = new Map<string, string | Buffer>([
    ['json/lesson.json', Buffer.from('{}')],
    ['resource/Zoë.png', picture],
  ])
  const rows = resource({
    'GET /test/export': { access: 'public', answer: () => zipAnswer('a.ovl', entries) },
    'POST /test/import': {
      access: 'public',
      upload: {},
      answer: ({ file }) =>
        readZip(file.path, ({ names, bytes }) =>
          Promise.all(names.map(async (name) => `${name} ${await bytes(name)}`)),
        ),
    },
  })
  const ask = (await startTestServer({ moreResources: [rows] })).visitor()
  const exported = Buffer.from(await (await ask.download('/test/export')).arrayBuffer())
  const { data } = await ask('POST /test/import', formWith(exported, 'a.ovl'))
  expect(data).toEqual(['json/lesson.json {}', 'resource/Zoë.png pixels'])
})

// Each row spoils one field in place. Writing ".." over "ab" gives "../zeros" at the same length,
// so nothing else shifts. A size of 10 is found out only by unpacking, whereas 101 MB is refused
// from the stated size alone.
test.each<[string, (zip: Buffer, record: number) => unknown, string]>([
  ['is no archive', (zip) => zip.fill(0), 'error.file.damaged'],
  ['has another content than was packed', (zip, record) => zip.writeUInt32LE(1, record + 16), 'error.file.damaged'],
  ['has a path that leaves it', (zip, record) => zip.write('..', record + 46), 'error.file.damaged'],
  ['holds more than it says', (zip, record) => zip.writeUInt32LE(10, record + 24), 'error.file.damaged'],
  ['unpacks to too much', (zip, record) => zip.writeUInt32LE(101 * 1024 * 1024, record + 24), 'error.file.size'],
])('refuses what %s before anything of it is used', async (_, spoil, key) => {
  const zip = await buffer(zipStream(new Map([['ab/zeros', Buffer.alloc(100_000)]])))
  spoil(zip, zip.indexOf(CENTRAL_RECORD))
  const path = join(temporaryFolder(), 'a.zip')
  writeFileSync(path, zip)
  // Had `use` been called, the promise would resolve with "used" and the test would fail.
  await expect(readZip(path, () => 'used')).rejects.toThrow(key)
})

/** Of this process. */
const isOpen = (path: string) =>
  readdirSync('/proc/self/fd').some((number) => {
    // A descriptor that was listed may be closed by now, such as the one that read the folder.
    try {
      return readlinkSync(`/proc/self/fd/${number}`) === path
    } catch {
      return false
    }
  })

// Windows keeps a file for as long as it is open, but only Linux tells which are.
test.runIf(process.platform === 'linux')('whoever stops in the middle leaves no file open', async () => {
  const path = join(temporaryFolder(), 'film.mp4')
  // Random bytes hardly shrink, and 5 MB are far more than streams buffer, so the file is still
  // being read when the test looks.
  writeFileSync(path, randomBytes(5_000_000))
  const packing = zipStream(new Map([['film.mp4', path]]))
  await once(packing, 'readable')
  await expect.poll(() => isOpen(path)).toBe(true)
  packing.destroy()
  await expect.poll(() => isOpen(path)).toBe(false)

  const archive = join(temporaryFolder(), 'a.zip')
  writeFileSync(archive, await buffer(zipStream(new Map([['film.mp4', path]]))))
  // Returns after the first bytes. `readZip` must then destroy the unfinished stream itself, as
  // closing the archive alone wouldn't free the file.
  await readZip(archive, ({ pieces }) => once(pieces('film.mp4') as Readable, 'readable'))
  await expect.poll(() => isOpen(archive)).toBe(false)
})
