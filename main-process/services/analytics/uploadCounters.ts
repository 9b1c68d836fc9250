/*
 * Moves the current counters aside, then handles the waiting files one after another: ask the
 * server for two addresses, zip the file, put the zip, put a ready marker, delete both local
 * files. A failure anywhere leaves the CSV in its folder, and the folder listing itself is the
 * queue, so a later call finds the file again. Errors are thrown up to `uploadCounters`, which
 * logs them and doesn't reject.
 */
import { readdir, readFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { logService } from '#common/LogService.ts'
import type { HttpResponse } from '#host/types.ts'
import type { Settings } from '../../settings.ts'
import type { Shell } from '../../shell.ts'
import type { UsageCounters } from './UsageCounters.ts'

type Net = Shell['net']
export type UploadSettings = Pick<Settings, 'QD_URL' | 'QD_BASIC_AUTH'>

/** Sends the counters file and those that earlier attempts have left; each is deleted once it has arrived. */
export async function uploadCounters(counters: UsageCounters, net: Net, settings: UploadSettings): Promise<void> {
  if (!settings.QD_URL) return
  try {
    await counters.moveAside()
    // The first file that fails ends the round; those after it wait for the next call.
    for (const file of await waitingFiles(counters.getFilePath())) await uploadFile(file, net, settings)
  } catch (error) {
    logService.error('Error Uploading Data to AWS', error)
  }
}

async function waitingFiles(filePath: string): Promise<string[]> {
  const folder = dirname(filePath)
  // For `usage.csv` this is `usage-`, so `usage-5.csv` is picked up while `usage.csv` itself,
  // still being counted into, is not. Left-over zips fail the `.csv` test.
  const start = `${basename(filePath, '.csv')}-`
  const names = await readdir(folder).catch((): string[] => [])
  return names.filter((name) => name.startsWith(start) && name.endsWith('.csv')).map((name) => join(folder, name))
}

async function uploadFile(file: string, net: Net, settings: UploadSettings): Promise<void> {
  logService.info('Uploading ', file)
  const zip = file.replace(/\.csv$/, '.zip')
  // Asked for before zipping, so no archive is written when the server gives no addresses.
  const { fileURL, readyFileURL } = await findAddresses(basename(zip), net, settings)
  await ArchiveService.archiveFile(zip, file).catch((error) => {
    throw new ServiceFailure('ERROR_ARCHIVING_FILE', undefined, error)
  })
  logService.info('Uploading zip file to AWS')
  const bytes = await readFile(zip).catch((error) => {
    throw new ServiceFailure('ERROR_WRITING_BINARY_DATA', undefined, error)
  })
  await put(net, fileURL, bytes)
  logService.info('Uploading ready file to AWS')
  // Sent last, so the marker exists only when the whole zip has been accepted.
  await put(net, readyFileURL, 'ready')
  logService.info('Successfully uploaded Analytics Data')
  await Promise.all([file, zip].map((path) => FileSystemUtils.removeDirectory(path)))
  logService.info('Successfully deleted Analytics Files')
}

interface UploadAddresses {
  fileURL: string
  readyFileURL: string
}

async function findAddresses(fileName: string, net: Net, settings: UploadSettings): Promise<UploadAddresses> {
  const { status, body } = await net.request({
    url: `https://${settings.QD_URL}/fundara/aws/generatePresignedUrl?fileName=${encodeURIComponent(fileName)}`,
    headers: { authorization: `Basic ${Buffer.from(settings.QD_BASIC_AUTH).toString('base64')}` },
  })
  if (status !== 200) throw new ServiceFailure('ERROR GETTING AWS URLs from Fundara')
  const data = (parse(body) as { data?: Partial<UploadAddresses> } | null)?.data
  // A body that isn't JSON arrives here as null and ends in the same failure as a missing or empty
  // address.
  if (!data?.fileURL || !data.readyFileURL) throw new ServiceFailure('ERROR PARSING QD JSON')
  return { fileURL: data.fileURL, readyFileURL: data.readyFileURL }
}

/** The answer's type need not say that it is JSON. */
function parse(body: unknown): unknown {
  if (typeof body !== 'string') return body
  try {
    return JSON.parse(body)
  } catch {
    return null
  }
}

/** The address itself is a secret, so no failure may tell it. */
async function put(net: Net, address: string, body: Uint8Array | string): Promise<void> {
  // Host with port, path and query are kept; scheme, user name, password and fragment are dropped,
  // and https is always used.
  const { host, pathname, search } = new URL(address)
  const url = `https://${host}${pathname}${search}`
  const headers = { 'content-type': 'multipart/form-data' }
  // The request's own error may quote the address, so it is swallowed here; the missing answer
  // then fails the status check below.
  const answer = await net
    .request({ method: 'PUT', url, headers, body })
    .catch((): HttpResponse | undefined => undefined)
  if (answer?.status !== 200) throw new ServiceFailure('ERROR_UPLOADING_ZIP_FILE')
}
