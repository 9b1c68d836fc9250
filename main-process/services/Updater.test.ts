/*
 * Checks how updates are found, verified and installed, and what a crash report tells. shellWith
 * builds a shell whose network answers with a signed release and whose download writes a small
 * file, while the program runner is a mock, so no installer is started. Keys, signatures and
 * hashes are real, which lets the tests break one link at a time and see where the updater stops.
 * Each test has a temporary folder of its own as user data.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { mkdir, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import { createUpdater, feedAddress } from '../autoUpdater.ts'
import { readSettings } from '../settings.ts'
import { MemoryShell } from '../testing/memoryShell.ts'
import { describeError } from './CrashReporter.ts'
import { Updater } from './Updater.ts'

const maker = generateKeyPairSync('ed25519')
const stranger = generateKeyPairSync('ed25519')
/**
 * Base64 of the DER form, the one of the two key formats that readKey takes when the text doesn't
 * begin with dashes.
 */
const key = maker.publicKey.export({ format: 'der', type: 'spki' }).toString('base64')
const installer = 'the installer'
const release = {
  version: '3.10.0',
  url: 'https://updates.example/setup.exe',
  sha256: createHash('sha256').update(installer).digest('hex'),
}

let folder: string
beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

function shellWith(offered: object, { signer = maker, file = installer } = {}) {
  const memory = new MemoryShell()
  const text = JSON.stringify(offered)
  // The signature covers exactly the text that is sent, so the object is turned into JSON only
  // once. The algorithm is null because Ed25519 brings its own hashing.
  const body = { release: text, signature: sign(null, Buffer.from(text), signer.privateKey).toString('base64') }
  // With 3.9.0 running, 3.10.0 is newer only if the parts are compared as numbers; as plain text,
  // 3.10.0 would come first.
  const info = { ...memory.shell.app.info, platform: 'win32' as const, version: '3.9.0' }
  info.paths = { ...info.paths, userData: folder }
  const run = vi.fn(async (_program: string, _args: string[]) => ({ code: 0, stdout: '', stderr: '' }))
  const request = vi.fn(async () => ({ status: 200, headers: {}, body }))
  const net = { request, download: vi.fn((_: string, path: string) => writeFile(path, file)) }
  const shell = { ...memory.shell, app: { ...memory.shell.app, info }, net, system: { ...memory.shell.system, run } }
  return { memory, shell, run, request }
}

const feed = 'https://updates.example/release/latest/win64'

test('a newer release that the maker has signed is announced and installed, once', async () => {
  const { shell, run } = shellWith(release)
  const updater = new Updater(shell, key)
  updater.onDownloaded = vi.fn()
  // The second check waits for the first, then finds 3.10.0 already known and does nothing.
  await Promise.all([updater.check(feed), updater.check(feed)])
  expect(updater.onDownloaded).toHaveBeenCalledOnce()
  expect(run.mock.calls).toEqual([[expect.stringMatching(/orvanta-3\.10\.0\.exe$/), ['--silent']]])
})

test('a release that can’t be installed here is fetched once, however often pages ask or it starts', async () => {
  const { shell, run } = shellWith(release)
  await mkdir(join(folder, 'updates'))
  await writeFile(join(folder, 'updates/orvanta-3.9.0.exe'), 'the one before')
  // Exit code 1 makes the installation throw. The updater logs that, so its check still resolves,
  // and it has remembered the version before it ran the installer.
  run.mockResolvedValue({ code: 1, stdout: '', stderr: 'Only for administrators' })
  const updater = new Updater(shell, key)
  await Promise.all([updater.check(feed), updater.check(feed)])
  expect(run).toHaveBeenCalledOnce()
  // A new updater knows only the running 3.9.0 again and tries once more, but finds the installer
  // with the right hash on the disk: two runs, one download.
  await new Updater(shell, key).check(feed)
  expect(run).toHaveBeenCalledTimes(2)
  expect(shell.net.download).toHaveBeenCalledOnce()
  expect(await readdir(join(folder, 'updates'))).toEqual(['orvanta-3.10.0.exe'])
})

// The cases stop at different points. A foreign signature, a missing key and an open feed address
// fail before any download, an open installer address fails when the download is due, and a
// changed file fails only by its hash. The same version is no failure, so it alone logs no error.
test.each([
  ['is signed by somebody else', release, { signer: stranger }, {}],
  ['comes with another file', release, { file: 'another program' }, {}],
  ['lies at an open address', { ...release, url: 'http://updates.example/setup.exe' }, {}, {}],
  ['is offered at an open address', release, {}, { feed: 'http://updates.example/release/latest/win64' }],
  ['can’t be checked without a key', release, {}, { key: '' }],
  ['is no newer than this one', { ...release, version: '3.9.0' }, {}, { isQuiet: true }],
])('a release that %s is neither announced nor run', async (_, offered, options, check) => {
  const log = vi.spyOn(logService, 'error')
  const { shell, run } = shellWith(offered, options)
  const updater = new Updater(shell, 'key' in check ? '' : key)
  updater.onDownloaded = vi.fn()
  await updater.check('feed' in check ? check.feed! : feed)
  expect(updater.onDownloaded).not.toHaveBeenCalled()
  expect(run).not.toHaveBeenCalled()
  expect(log).toHaveBeenCalledTimes('isQuiet' in check ? 0 : 1)
})

test('the school’s address re-points the updates only when the teacher wants them', async () => {
  const { memory, shell, request } = shellWith(release)
  createUpdater(shell, readSettings({ ORVANTA_UPDATE_KEY: key }))
  memory.receive('wheel', 'update-address', 'https://updates.example', false)
  expect(request).not.toHaveBeenCalled()
  memory.receive('wheel', 'update-address', 'https://updates.example', true)
  // The check goes on after the message handler has returned, so the result has to be waited for.
  await vi.waitFor(() => expect(memory.sent).toEqual([['wheel', 'update-downloaded']]))
  expect(request).toHaveBeenCalledWith({ url: feed })
})

test.each([
  ['win32', 'x64', 'https://u/release/latest/win64'],
  ['win32', 'ia32', 'https://u/release/latest/win32'],
  ['darwin', 'arm64', 'https://u/update/mac/3.0.0'],
  ['linux', 'x64', undefined],
] as const)('%s on %s looks at %s', (platform, arch, address) => {
  expect(feedAddress('https://u', { platform, arch, version: '3.0.0' })).toBe(address)
})

test('a crash is told by its places in the program, without names of people and files', () => {
  const error = new RangeError('/home/ivana.marin/lessons/5b Ada.ovl is too large')
  // One place has a function name and slashes, the other no name and backslashes; both must shrink
  // to the bare file name.
  error.stack = `RangeError: ${error.message}
    at saveLesson (file:///home/ivana.marin/orvanta/build/main.js:12:7)
    at C:\\Users\\Ivana\\orvanta\\main.js:3:1`
  expect(describeError(error)).toEqual({ name: 'RangeError', places: ['saveLesson main.js:12:7', 'main.js:3:1'] })
})
