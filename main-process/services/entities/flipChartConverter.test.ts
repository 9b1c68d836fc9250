/*
 * Runs convertFlipChart against a small script that stands where the converter program is
 * expected, so starting the program, reading its exit code and unpacking its archive really
 * happen. A test first calls prepareOutput to lay down the archive the script will copy, then
 * installConverter, then convert. Without a prepared archive the script fails, and without the
 * script there is no program to start; the failure test uses both. The last test checks only the
 * choice of card shape.
 */
import { existsSync } from 'node:fs'
import { chmod, mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { getLessonDimensions } from '#common/entities/getLessonDimensions.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { HostSystem } from '#host/main/HostSystem.ts'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { convertFlipChart } from './flipChartConverter.ts'

/**
 * Made anew for each test, so that a prepared archive or noted arguments can't reach the next one.
 */
let folder: string
const at = (...names: string[]) => join(folder, ...names)
const image = '99f1569f061245df91409a7ca210b35d'

beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
  await mkdir(at('plugins', 'flipchart-converter'), { recursive: true })
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

/** A program that takes the converter's place: it notes its arguments, and copies a prepared archive if there is one. */
async function installConverter(): Promise<void> {
  const program = at('plugins', 'flipchart-converter', 'flipchart-cmdline')
  // The first line names the Node that runs the tests, so none has to be on the search path.
  // JSON.stringify turns the paths into quoted literals, which keeps backslashes and quotes in
  // them intact.
  const script = `#!${process.execPath}
const { copyFileSync, existsSync, writeFileSync } = require('node:fs')
const args = process.argv.slice(2)
writeFileSync(${JSON.stringify(at('arguments.json'))}, JSON.stringify(args))
const prepared = ${JSON.stringify(at('prepared.zip'))}
if (existsSync(prepared)) copyFileSync(prepared, args[args.indexOf('--orvanta') + 1])
else { process.stdout.write('page 3 can’t be read'); process.exitCode = 4 }`
  await writeFile(program, script)
  // The program is started by its path, which needs the right to execute; writeFile alone doesn't
  // give it.
  await chmod(program, 0o755)
}

/** What the installed converter will write. */
async function prepareOutput(lesson: object, resources: object[], pictures: string[]): Promise<void> {
  const [json, resource] = [at('output', 'lesson', 'json'), at('output', 'lesson', 'resource')]
  for (const part of [json, resource]) await mkdir(part, { recursive: true })
  await writeFile(join(json, 'lesson.json'), JSON.stringify(lesson))
  await writeFile(join(json, 'resources.json'), JSON.stringify(resources))
  for (const name of pictures) await writeFile(join(resource, name), 'picture')
  await ArchiveService.archiveFolder(at('prepared.zip'), at('output'), 'converted')
}

function convert(): Promise<unknown> {
  const { shell } = new MemoryShell()
  // convertFlipChart looks for the plugins folder below this path, and so finds the script.
  Object.assign(shell.app.info.paths, { app: folder })
  // A real HostSystem takes the place of the shell's own, so that the script runs as a process.
  const system = new HostSystem({} as ConstructorParameters<typeof HostSystem>[0])
  return convertFlipChart({ ...shell, system }, at('Angles.flipchart'), at('Angles.ovl'))
}

test('the converter is told what to write, and its output becomes a lesson in the shape of the display', async () => {
  // The resource is named only in the query of the address. r2 has neither an entry in
  // resources.json nor a picture, and its component must still come out with its id.
  const component = (resourceId: string) => ({ type: image, blob: { url: `/download?resourceId=${resourceId}&x=1` } })
  const lesson = { id: 'old', name: 'Angles', cards: [{ components: [component('r1'), component('r2')] }] }
  await prepareOutput(lesson, [{ id: 'r1', url: '/ab/r1.png', path: 'ab/r1.png' }], ['r1.png'])
  await installConverter()

  expect(await convert()).toEqual({ convertedFilePath: at('Angles.ovl') })
  const told: string[] = JSON.parse(await readFile(at('arguments.json'), 'utf8'))
  // The value after --orvanta: places 0 to 3 hold --userId and --flipchart with their values, and
  // 4 the option itself.
  const zipPath = told[5]!
  const size = ['--width', '1152', '--height', '720']
  expect(told).toEqual([
    ...['--userId', 'klp818', '--flipchart', at('Angles.flipchart'), '--orvanta', zipPath],
    ...['--tmpDir', folder, ...size],
  ])
  // The archive lay in the temporary folder, which must be gone once the lesson is written.
  expect(existsSync(dirname(zipPath))).toBe(false)

  await ArchiveService.extractZip(at('Angles.ovl'), at('lesson'))
  const root = at('lesson', 'Angles')
  // The lesson gets a new id in place of "old", and its folder is named after it, so the id has to
  // be read from metadata.json first.
  const [record] = JSON.parse(await readFile(join(root, 'metadata.json'), 'utf8'))
  const read = async (name: string) => JSON.parse(await readFile(join(root, record.id, 'json', name), 'utf8'))
  expect(await read('lesson.json')).toMatchObject({
    id: record.id,
    metadata: '{"cardAspectRatio":"16:10"}',
    cards: [
      { styles: { width: 1152, height: 720 }, components: [{ resource: { id: 'r1' } }, { resource: { id: 'r2' } }] },
    ],
  })
  expect(await read('resources.json')).toMatchObject([{ id: 'r1', url: 'ab/r1.png', version: '3.5' }])
  expect(await readdir(join(root, record.id, 'resource'))).toEqual(['r1.png'])
})

test('a flipchart without pictures becomes a lesson too', async () => {
  await prepareOutput({ name: 'Words', cards: [{}] }, [], [])
  await installConverter()
  expect(await convert()).toEqual({ convertedFilePath: at('Angles.ovl') })
})

// The order matters: the first call finds no program, the second finds one that prints its
// complaint and ends with 4, as no archive was prepared.
test('what the converter says when it fails is told; without one the teacher hears so', async () => {
  await expect(convert()).rejects.toThrow('the converter is missing')
  await installConverter()
  await expect(convert()).rejects.toThrow('page 3 can’t be read')
  expect(await readdir(folder)).not.toContain('Angles.ovl')
})

// A display needn't match a shape exactly: 1280 by 1024 is 1.25, and gets 4:3, which is 1.33.
test.each([
  [1920, 1080, '16:9'],
  [1280, 1024, '4:3'],
  [2560, 1080, '21:9'],
  [1280, 800, '16:10'],
])('a display of %i by %i gets cards of %s', (width, height, ovRatio) => {
  expect(getLessonDimensions({ width, height }).ovRatio).toBe(ovRatio)
})
