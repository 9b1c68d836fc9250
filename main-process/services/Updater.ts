import { createHash, createPublicKey, type KeyObject, verify } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import type { Shell } from '../shell.ts'

/** What an update service answers: the release as JSON text, and the maker's signature of that very text. */
export interface SignedRelease {
  release: string
  /** Ed25519, in base64. */
  signature: string
}

export interface Release {
  version: string
  /** Where the installer is, over https. */
  url: string
  /** Of the installer, in hexadecimal digits. */
  sha256: string
}

/** Downloads newer releases and runs their installer; what the maker hasn't signed is neither announced nor run. */
export class Updater {
  onDownloaded: (release: Release) => void = () => {}
  private readonly shell: Pick<Shell, 'app' | 'net' | 'system'>
  private readonly key: string
  /** The running one, or the last that was handed to its installer. */
  private knownVersion: string
  private lastCheck: Promise<void> = Promise.resolve()

  constructor(shell: Pick<Shell, 'app' | 'net' | 'system'>, key: string) {
    this.shell = shell
    this.key = key
    this.knownVersion = shell.app.info.version
  }

  /** Checks follow each other, so that no release is downloaded twice. */
  check(feed: string): Promise<void> {
    this.lastCheck = this.lastCheck.then(() =>
      this.update(feed).catch((error) => logService.error('Error installing update: ', error)),
    )
    return this.lastCheck
  }

  private async update(feed: string): Promise<void> {
    logService.info('Checking for update...')
    const release = await this.findRelease(feed)
    if (!release || !isNewer(release.version, this.knownVersion)) {
      logService.info('Already update to date or update is not available')
      return
    }
    logService.info('Update is available. Downloading...')
    const installer = await this.download(release)
    logService.info('Update downloaded. Installing...', release)
    // Each page that reaches the school asks again: one that can't be installed here must not be fetched every time.
    this.knownVersion = release.version
    await this.install(installer)
    this.onDownloaded(release)
  }

  private async findRelease(feed: string): Promise<Release | undefined> {
    const { status, body } = await this.shell.net.request({ url: secure(feed) })
    if (status === 204 || status === 404) return undefined
    if (status !== 200) throw new Error(`${feed} answered ${status}`)
    const { release, signature } = (body ?? {}) as Partial<SignedRelease>
    if (typeof release !== 'string' || typeof signature !== 'string')
      throw new Error(`${feed} offers no signed release`)
    if (!verify(null, Buffer.from(release), readKey(this.key), Buffer.from(signature, 'base64'))) {
      throw new Error(`The release that ${feed} offers isn't signed by the maker`)
    }
    return JSON.parse(release)
  }

  private async download({ version, url, sha256 }: Release): Promise<string> {
    const { app, net } = this.shell
    const folder = join(app.info.paths.userData, 'updates')
    const extension = app.info.platform === 'win32' ? 'exe' : 'pkg'
    const installer = join(folder, `orvanta-${version.replace(/[^\w.-]/g, '')}.${extension}`)
    // One that couldn't be installed is still there at the next start.
    if (existsSync(installer) && (await hasHash(installer, sha256))) return installer
    // Those of earlier versions are large, and nobody needs them any more.
    await FileSystemUtils.emptyDirectory(folder)
    await net.download(secure(url), installer)
    if (!(await hasHash(installer, sha256))) throw new Error(`${url} isn't the file that the maker has signed`)
    return installer
  }

  /** The new version stands beside the running one until the application starts again. */
  private async install(installer: string): Promise<void> {
    const { app, system } = this.shell
    const { code, stderr } =
      app.info.platform === 'win32'
        ? await system.run(installer, ['--silent'])
        : await system.run('/usr/bin/open', [installer])
    if (code !== 0) throw new Error(`${installer} ended with ${code}: ${stderr}`)
  }
}

async function hasHash(path: string, sha256: string): Promise<boolean> {
  const hash = createHash('sha256')
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex') === sha256.toLowerCase()
}

function secure(address: string): string {
  if (new URL(address).protocol !== 'https:') throw new Error(`Updates come over https only, not from ${address}`)
  return address
}

function readKey(key: string): KeyObject {
  if (!key) throw new Error('No key is set with which updates could be checked')
  return key.startsWith('-----')
    ? createPublicKey(key)
    : createPublicKey({ key: Buffer.from(key, 'base64'), format: 'der', type: 'spki' })
}

function isNewer(version: string, than: string): boolean {
  return version.localeCompare(than, 'en', { numeric: true }) > 0
}
