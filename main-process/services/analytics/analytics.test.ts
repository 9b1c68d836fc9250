/*
 * Follows usage counters from the event through the CSV file to the upload, and ends with the
 * report of a day. The files are real and lie in a temporary folder that is made anew for each
 * test, while the shell and the store are kept in memory. store records each request and can
 * refuse one step, which shows that counters survive a failure at any stage. readCounters turns
 * the CSV back into records, so that the tests compare only columns that hold something.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import type { HttpRequest, HttpResponse } from '#host/types.ts'
import { readSettings } from '../../settings.ts'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { registerAnalytics } from './analyticsService.ts'
import { DailyReport } from './DailyReport.ts'
import { HashedFrequencies } from './HashedFrequencies.ts'
import { UsageCounters } from './UsageCounters.ts'
import { uploadCounters } from './uploadCounters.ts'

let folder: string
/**
 * The serial number 0 is dropped by readCounters, which is why no expected row names it.
 */
const teacher = { tenant: 'https://school.example', userId: 't1', boardSerialNumber: '0' }
const settings = { QD_URL: 'usage.example', QD_BASIC_AUTH: 'desktop:secret' }

beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

/** The counters file as records, without the columns that are 0. */
async function readCounters(file = join(folder, 'usage.csv')) {
  // Splitting at bare commas and line breaks is enough here, because no value in these tests
  // contains either or needs quotes.
  const [head, ...lines] = (await readFile(file, 'utf8')).trimEnd().split('\n')
  const columns = head!.split(',')
  return lines.map((line) =>
    Object.fromEntries(line.split(',').flatMap((cell, at) => (cell === '0' ? [] : [[columns[at], cell]]))),
  )
}

/** A store that takes uploads; `refuse` makes one of its steps fail. */
function store(refuse?: string) {
  const received: Array<[method: string, url: string, body: unknown]> = []
  const request = async ({ method = 'GET', url, headers, body }: HttpRequest): Promise<HttpResponse> => {
    received.push([method, url, body])
    // A part of the address picks the step: /file matches only the first PUT and /ready only the
    // second, as the query of the GET has a question mark before fileName.
    const status = refuse && url.includes(refuse) ? 403 : 200
    if (method === 'PUT') return { status, headers: {}, body: '' }
    // Only the user and password from the settings above get the two upload addresses; anything
    // else is answered with 401.
    const isAllowed = headers?.authorization === `Basic ${btoa('desktop:secret')}`
    const data = { fileURL: 'https://s.example/file?key=1', readyFileURL: 'https://s.example/ready?key=2' }
    return { status: isAllowed ? status : 401, headers: {}, body: JSON.stringify({ data }) }
  }
  return { received, net: { request } as MemoryShell['shell']['net'] }
}

test('a quit waits until the counters are in their file', async () => {
  const memory = new MemoryShell()
  const userData = folder
  const shell = { ...memory.shell, app: { ...memory.shell.app, info: { ...memory.shell.app.info } } }
  // The paths are replaced on a copy of info, so the memory shell's own object keeps its values.
  shell.app.info.paths = { ...shell.app.info.paths, userData }
  registerAnalytics(shell, readSettings({}))
  // START_ASSESSMENT has no column and isn't counted, so the row ends with 2 whiteboards and
  // nothing else.
  for (const eventType of ['OPEN_WHITEBOARD', 'OPEN_WHITEBOARD', 'START_ASSESSMENT']) {
    memory.receive('wheel', 'usage-entry', { eventType, ...teacher })
  }
  shell.app.quit()
  expect(memory.hasEnded).toBe(false)
  // The teacher is impatient.
  shell.app.quit()
  expect(memory.hasEnded).toBe(false)
  await vi.waitFor(() => expect(memory.hasEnded).toBe(true))
  expect(await readCounters(join(folder, 'usage', 'usage.csv'))).toEqual([
    { tenant: teacher.tenant, userId: 't1', whiteBoardCount: '2' },
  ])
})

test('counters that can’t be written are kept and written with the later ones', async () => {
  const file = join(folder, 'usage.csv')
  // A folder at the path of the CSV makes reading it fail with something other than a missing
  // file, which the counters don't swallow.
  await FileSystemUtils.ensureFolder(file)
  const counters = new UsageCounters(file)
  counters.addAnalytics({ eventType: 'START_POLL', ...teacher })
  await expect(counters.persistData()).rejects.toThrow()
  await FileSystemUtils.removeDirectory(file)
  counters.addAnalytics({ eventType: 'START_POLL', ...teacher })
  await counters.persistData()
  // The failed write has put its 1 back into memory, where the later event is added to the same
  // user's row: 1 + 1 = 2.
  expect(await readCounters()).toEqual([{ tenant: teacher.tenant, userId: 't1', pollStartCount: '2' }])
  expect(counters.hasDataToPersist()).toBe(false)
})

test('an upload that works removes the file, and keeps what was counted meanwhile', async () => {
  const counters = new UsageCounters(join(folder, 'usage.csv'))
  counters.addAnalytics({ eventType: 'START_POLL', ...teacher })
  await counters.persistData()
  const { received, net } = store()
  const { request } = net
  net.request = async (sent) => {
    // The last request is the moment to count something new: the old file has been moved aside by
    // then, so this write starts a fresh usage.csv that the upload must not remove.
    if (sent.body === 'ready') {
      counters.addAnalytics({ eventType: 'OPEN_WHITEBOARD', ...teacher })
      await counters.persistData()
    }
    return request(sent)
  }
  await uploadCounters(counters, net, settings)
  // The file sent has a random part in its name, which is cut out here so that the addresses can
  // be compared.
  expect(received.map(([method, url]) => `${method} ${url.replace(/usage-[\w-]+/, 'usage')}`)).toEqual([
    'GET https://usage.example/fundara/aws/generatePresignedUrl?fileName=usage.zip',
    'PUT https://s.example/file?key=1',
    'PUT https://s.example/ready?key=2',
  ])
  const zip = join(folder, 'received.zip')
  await FileSystemUtils.writeFile(zip, received[1]![2] as Uint8Array)
  await ArchiveService.extractZip(zip, join(folder, 'received'))
  const [sent] = await readdir(join(folder, 'received'))
  expect(await readCounters(join(folder, 'received', sent!))).toMatchObject([{ pollStartCount: '1' }])
  // The first two were made by this test; the file that was sent and its archive are gone.
  expect(await readdir(folder)).toEqual(['received', 'received.zip', 'usage.csv'])
  expect(await readCounters()).toMatchObject([{ whiteBoardCount: '1' }])
})

test.each([
  ['generatePresignedUrl', 'ERROR GETTING AWS URLs from Fundara'],
  ['/file', 'ERROR_UPLOADING_ZIP_FILE'],
  ['/ready', 'ERROR_UPLOADING_ZIP_FILE'],
])('an upload that fails at %s keeps the counters for the next one, and tells no address', async (step, errorCode) => {
  const log = vi.spyOn(logService, 'error')
  const counters = new UsageCounters(join(folder, 'usage.csv'))
  counters.addAnalytics({ eventType: 'START_POLL', ...teacher })
  await counters.persistData()
  await uploadCounters(counters, store(step).net, settings)
  expect(log.mock.calls).toEqual([['Error Uploading Data to AWS', expect.objectContaining({ errorCode })]])
  // The addresses for the upload carry a key in their query, so they must not get into the log by
  // way of the error's stack either.
  expect(String((log.mock.calls[0]![1] as Error).stack)).not.toContain('s.example')
  const { received, net } = store()
  await uploadCounters(counters, net, settings)
  // Three requests are one whole upload, so the file that the failed attempt left behind was found
  // again and sent once.
  expect(received).toHaveLength(3)
  expect(await readdir(folder)).toEqual([])
})

test('the report of a day holds its ticks, and no other day’s', async () => {
  // Only the date is faked; timers and file access run as usual, or awaiting the saves could hang.
  vi.useFakeTimers({ now: new Date(2026, 0, 11), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const report = new DailyReport(folder)
  await expect(report.loadReport()).rejects.toThrow('ENOENT')
  expect(() => report.tick('other')).toThrow('Field other does not exist.')
  report.tick('SSI')
  report.tick('SSI')
  await report.saveReport()
  // Empties the counts in memory, so that the 2 found below can come only from the file.
  HashedFrequencies.loadDump([])
  await report.loadReport()
  expect(HashedFrequencies.saveDump()).toEqual([['SSI', 2]])
  expect(() => HashedFrequencies.increment('')).toThrow(TypeError)

  vi.setSystemTime(new Date(2026, 10, 1))
  // The same digits as on 11 January, whose file is 1-11-2026; the order of month and day keeps
  // the two apart.
  expect(report.todaysFilename()).toBe(join(folder, 'OrvantaDesktop', 'reports', '11-1-2026'))
  await expect(report.loadReport()).rejects.toThrow('ENOENT')
})
