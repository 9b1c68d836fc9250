/*
 * Runs the file helpers on the real disk, in a temporary folder that is made anew for each test
 * and removed after it. `at` reads the shared `folder` when it is called, so it works only inside
 * a test. The tests look at the folder's listing as well as at the content, because leftovers and
 * lost files show only there.
 */
import { mkdir, readdir, readFile, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ZipFile } from 'yazl'
import { replaceFile } from '#host/main/replaceFile.ts'
import { ArchiveService } from './ArchiveService.ts'
import { FileSystemUtils } from './FileSystemUtils.ts'
import { allTurnsEnded } from './inTurn.ts'

let folder: string
const at = (...names: string[]) => join(folder, ...names)

beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

test('a JSON file reads as it was written, an empty one as nothing, and one from Windows with usable paths', async () => {
  await FileSystemUtils.writeJSONFile(at('list.json'), [{ path: 'ab12c\\x\\y.png', thumbnailPath: 'ab12c\\y.png' }])
  expect(await readFile(at('list.json'), 'utf8')).toBe(
    '[{"path":"ab12c\\\\x\\\\y.png","thumbnailPath":"ab12c\\\\y.png"}]',
  )
  // Writing keeps the backslashes. Reading turns only the first one of `path` into a slash and
  // leaves `thumbnailPath` alone.
  const [read] = (await FileSystemUtils.readJSONFile<object[]>(at('list.json')))!
  expect(read).toEqual({ path: 'ab12c/x\\y.png', thumbnailPath: 'ab12c\\y.png' })
  expect(await FileSystemUtils.readJSONFile(await FileSystemUtils.ensureFile(at('new', 'empty.json')))).toBeUndefined()
})

test('a save that fails half-way leaves the old file as it was, and nothing beside it', async () => {
  await FileSystemUtils.writeFile(at('lesson.json'), 'old')
  // The callback writes to `newFile`, not to lesson.json, so its failure can't touch the old text.
  const fullDisk = replaceFile(at('lesson.json'), async (newFile) => {
    await writeFile(newFile, 'half of the n')
    throw Object.assign(new Error('no space left on device'), { code: 'ENOSPC' })
  })
  await expect(fullDisk).rejects.toThrow('no space left')
  expect(await readFile(at('lesson.json'), 'utf8')).toBe('old')
  expect(await readdir(folder)).toEqual(['lesson.json'])
})

test('a file may have the longest name that the disk takes', async () => {
  // The letter takes three bytes in UTF-8, so the name has 83 × 3 + 4 = 253 bytes, close to the
  // usual limit of 255. A temporary file with this name and a longer ending couldn't be made.
  const name = `${'เ'.repeat(83)}.ovl`
  await FileSystemUtils.writeFile(at(name), 'whole')
  expect(await readdir(folder)).toEqual([name])
})

test('changes of one list that are made at the same moment are all kept', async () => {
  // The first change gets undefined, for neither the file nor its folder is there yet. Each later
  // one must read what the one before it wrote; if all five read at once, entries would be lost.
  const add = (entry: number) =>
    FileSystemUtils.changeJSONFile<number[]>(at('lists', 'recent.json'), (list = []) => [...list, entry])
  await Promise.all([1, 2, 3, 4, 5].map(add))
  expect(await FileSystemUtils.readJSONFile(at('lists', 'recent.json'))).toEqual([1, 2, 3, 4, 5])
})

test('whoever ends the program can wait for what is still being written, and for what waits behind it', async () => {
  const saves = ['first', 'second'].map((text) => FileSystemUtils.writeFile(at('lesson.json'), text))
  // The second save waits for its turn behind the first. Waiting only for the one under way could
  // still find 'first' here.
  await allTurnsEnded()
  expect(await readFile(at('lesson.json'), 'utf8')).toBe('second')
  await Promise.all(saves)
})

test('a list that can’t be read is kept aside and starts anew', async () => {
  // The JSON breaks off in the middle and can't be parsed, so the change gets undefined, as with a
  // missing file.
  await writeFile(at('recent.json'), '[{"filePath":"/less')
  await FileSystemUtils.changeJSONFile<number[]>(at('recent.json'), (list = []) => [...list, 1])
  const names = await readdir(folder)
  expect(names).toEqual(['recent.json', expect.stringMatching(/^recent\.json\.broken-\d+$/)])
  expect(await readFile(at(names[1]!), 'utf8')).toBe('[{"filePath":"/less')
  expect(await readFile(at('recent.json'), 'utf8')).toBe('[1]')
})

test('folders are made, emptied and removed whether they are there or not', async () => {
  await FileSystemUtils.emptyDirectory(at('a', 'b'))
  await writeFile(at('a', 'b', 'file'), '')
  expect(await FileSystemUtils.listSubDirectories(at('a'))).toEqual(['b'])
  await FileSystemUtils.copyDirectory(at('a'), at('copies', 'a'))
  await FileSystemUtils.emptyDirectory(at('a', 'b'))
  expect(await readdir(at('a', 'b'))).toEqual([])
  expect(await readdir(at('copies', 'a', 'b'))).toEqual(['file'])
  await FileSystemUtils.removeDirectory(at('missing'))
})

test('a folder that can’t be written is told by its code, and the test leaves no trace', async () => {
  await expect(FileSystemUtils.hasWriteAccess(at('missing'))).rejects.toMatchObject({ errorCode: 'NO_WRITE_ACCESS' })
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  // A check that tries out a file of this name and then removes it would take the teacher's along,
  // and the listing at the end would show that.
  await writeFile(at('temp.txt'), 'the teacher’s own')
  await FileSystemUtils.hasWriteAccess(folder)
  await expect(FileSystemUtils.hasWriteAccess(at('missing'))).rejects.toMatchObject({ errorCode: 'NO_WRITE_ACCESS' })
  expect(await readdir(folder)).toEqual(['temp.txt'])
})

test('a folder comes out of its archive as it went in', async () => {
  await mkdir(at('copy', 'json'), { recursive: true })
  await writeFile(at('copy', 'metadata.json'), '[]')
  await writeFile(at('copy', 'json', 'Übung №1.json'), 'x'.repeat(100_000))
  await writeFile(at('angles.ovl'), 'an earlier archive')
  await ArchiveService.archiveFolder(at('angles.ovl'), at('copy'), 'Angles')
  expect((await stat(at('angles.ovl'))).size).toBeLessThan(5000)
  expect(await ArchiveService.getRootFolder(at('angles.ovl'))).toBe('Angles')

  await mkdir(at('out'))
  // Unpacking replaces what the folder held, so this must be missing from the full listing below.
  await writeFile(at('out', 'left-over'), '')
  await ArchiveService.extractZip(at('angles.ovl'), at('out'))
  expect((await readdir(at('out'), { recursive: true })).sort()).toEqual(
    ['Angles', 'Angles/json', 'Angles/json/Übung №1.json', 'Angles/metadata.json'].sort(),
  )
  expect(await readFile(at('out', 'Angles', 'json', 'Übung №1.json'), 'utf8')).toBe('x'.repeat(100_000))
})

test('an archive that can’t be written whole leaves the earlier one', async () => {
  await writeFile(at('angles.ovl'), 'an earlier archive')
  await expect(ArchiveService.archiveFile(at('angles.ovl'), at('missing'))).rejects.toThrow('ENOENT')
  expect(await readFile(at('angles.ovl'), 'utf8')).toBe('an earlier archive')
  expect(await readdir(folder)).toEqual(['angles.ovl'])
})

/** Names that well-behaved programs don't write, put in place of others of the same length. */
async function archiveWith(name: string, mode = 0o100644): Promise<void> {
  const zip = new ZipFile()
  zip.addBuffer(Buffer.from('first'), 'lesson/metadata.json')
  // The packer refuses such names itself, so underscores hold the place. The headers note lengths
  // and offsets, which stay true only with a name of the same length.
  zip.addBuffer(Buffer.from('/etc/passwd'), '_'.repeat(name.length), { mode })
  zip.end()
  const chunks: Buffer[] = []
  for await (const chunk of zip.outputStream) chunks.push(chunk as Buffer)
  // The name stands before the entry's data and again in the directory at the end, so both are
  // replaced. In latin1 each byte is one character and comes back unchanged.
  const bytes = Buffer.concat(chunks).toString('latin1').replaceAll('_'.repeat(name.length), name)
  await writeFile(at('bad.ovl'), bytes, 'latin1')
}

// An undefined mode gives the default 0o100644, a plain file. In 0o120777 the upper bits 0o120000
// mark a link, so there the name itself is harmless.
test.each([
  ['leads out of the archive', '../evil.txt', undefined],
  ['leads out by a backslash', 'a\\..\\..\\evil.txt', undefined],
  ['has an absolute name', '/tmp/evil.txt', undefined],
  ['names a drive', 'C:/evil.txt', undefined],
  ['is a link', 'lesson/link', 0o120777],
])('an archive with an entry that %s is refused whole', async (_, name, mode) => {
  await archiveWith(name, mode)
  await mkdir(at('out'))
  await writeFile(at('out', 'work'), 'the teacher’s')
  await expect(ArchiveService.extractZip(at('bad.ovl'), at('out'))).rejects.toThrow(/^bad\.ovl was not unpacked: /)
  // The first entry is harmless, so unpacking one by one would have left `lesson` here.
  expect(await readdir(at('out'))).toEqual(['work'])
})

test('a file that is no archive is refused before anything is emptied', async () => {
  await writeFile(at('notes.ovl'), 'no archive')
  await mkdir(at('out', 'work'), { recursive: true })
  await expect(ArchiveService.extractZip(at('notes.ovl'), at('out'))).rejects.toThrow()
  expect(await readdir(at('out'))).toEqual(['work'])
})
