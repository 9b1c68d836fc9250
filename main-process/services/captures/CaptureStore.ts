import { existsSync } from 'node:fs'
import { readdir, readFile, stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { extname, join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import type { AppInfo } from '#host/types.ts'
import type { Desk } from '../../windows/Desk.ts'

type Type = FilmstripEntry['type']

/** How much of the pictures themselves a list carries. A page reads the older ones from their files. */
const mostData = 32 * 1024 * 1024

/**
 * The pictures and recordings in the documents. They are known by their file names, newest first. Whose each one is
 * stands in a list beside the shell's other ones, as colleagues may share the folder.
 */
export class CaptureStore {
  readonly folder: string
  private readonly locale: string
  private readonly ownersFile: string
  private readonly desk: Pick<Desk, 'getOwner' | 'isOwn'>
  /** Recordings that are still being written. */
  private readonly unfinished = new Set<string>()
  private latest = 0
  /** Until then it isn't written down whose a recording that has begun is. */
  private noted = Promise.resolve()

  constructor(
    { paths, locale, platform }: Pick<AppInfo, 'paths' | 'locale' | 'platform'>,
    desk: Pick<Desk, 'getOwner' | 'isOwn'>,
  ) {
    this.folder = findFolder(paths.documents, platform)
    this.ownersFile = join(paths.userData, 'captures.json')
    this.locale = locale
    this.desk = desk
  }

  async list(limit = Number.POSITIVE_INFINITY, type?: Type): Promise<FilmstripEntry[]> {
    await this.noted
    const [all, owners] = await Promise.all([this.files(), this.readOwners()])
    const files = all
      .filter((file) => (!type || file.type === type) && this.desk.isOwn({ owner: owners[file.filename] }))
      .slice(0, limit)
    let room = mostData
    return Promise.all(
      files.map(async ({ filename, type: kind, size, changed }) => {
        const path = join(this.folder, filename)
        const isCarried = kind === 'png' && size <= room
        if (isCarried) room -= size
        return {
          path,
          filename,
          type: kind,
          // One that can't be read now, as its bytes lie only in the cloud, must not hide the others.
          data: isCarried ? await readFile(path, 'base64').catch(() => '') : '',
          time: changed.toLocaleTimeString(formatLocale(this.locale), { timeStyle: 'short' }),
          date: changed.toLocaleDateString(formatLocale(this.locale), { dateStyle: 'medium' }),
          recovered: '',
        }
      }),
    )
  }

  async savePicture(png: Buffer): Promise<void> {
    const filename = this.nameNext('png')
    await FileSystemUtils.writeFile(join(await this.ensureFolder(), filename), png)
    await this.setOwner(filename, this.desk.getOwner())
  }

  ensureFolder(): Promise<string> {
    return FileSystemUtils.ensureFolder(this.folder)
  }

  /** The path of one of the store's own entries; any other name is refused. */
  async pathOf(filename: string): Promise<string> {
    if (!(await this.files()).some((file) => file.filename === filename))
      throw new Error(`There is no capture "${filename}"`)
    return join(this.folder, filename)
  }

  async remove(filename: string): Promise<void> {
    await FileSystemUtils.removeDirectory(await this.pathOf(filename))
    await this.setOwner(filename)
  }

  /** The name of a recording that begins now. It is listed when `finish` says so. */
  begin(): string {
    const filename = this.nameNext('webm')
    this.unfinished.add(filename)
    this.noted = this.setOwner(filename, this.desk.getOwner())
    return filename
  }

  /** Whoever has signed in during a recording that was nobody's is on it, so it is theirs. */
  finish(filename: string): void {
    this.unfinished.delete(filename)
    const owner = this.desk.getOwner()
    this.noted = this.noted.then(async () => {
      if (!(await this.readOwners())[filename]) await this.setOwner(filename, owner)
    })
  }

  /** Two captures within a millisecond are two. */
  private nameNext(type: Type): string {
    this.latest = Math.max(Date.now(), this.latest + 1)
    return `ovp-${this.latest}.${type}`
  }

  private async readOwners(): Promise<Record<string, string>> {
    const owners = await FileSystemUtils.readJSONFile<Record<string, string>>(this.ownersFile).catch(() => undefined)
    return owners ?? {}
  }

  /** A capture is more than its list: one that can't be noted there is everybody's. */
  private async setOwner(filename: string, owner?: string): Promise<void> {
    if ((await this.readOwners())[filename] === owner) return
    await FileSystemUtils.changeJSONFile<Record<string, string | undefined>>(this.ownersFile, (owners) => ({
      ...owners,
      [filename]: owner,
    })).catch((error) => logService.error('CaptureStore -> setOwner', error))
  }

  private async files() {
    const entries = await readdir(this.folder, { withFileTypes: true }).catch(nothingYet)
    const files = entries
      .filter((entry) => entry.isFile() && !this.unfinished.has(entry.name))
      .flatMap(({ name: filename }) => {
        const type = types.get(extname(filename))
        return type ? [{ filename, type }] : []
      })
    const described = await Promise.all(
      files.map(async (file) => {
        const { size, mtime } = await stat(join(this.folder, file.filename))
        return { ...file, size, changed: mtime }
      }),
    )
    // The clock of files is coarser than that of their names.
    return described.sort(
      (one, other) => other.changed.getTime() - one.changed.getTime() || (other.filename > one.filename ? 1 : -1),
    )
  }
}

/** On Windows earlier versions kept them in the home's own documents, also where the user's had been moved elsewhere. */
function findFolder(documents: string, platform: AppInfo['platform']): string {
  const earlier = join(homedir(), 'Documents', 'OrvantaDesktop')
  return platform === 'win32' && existsSync(earlier) ? earlier : join(documents, 'OrvantaDesktop')
}

const types = new Map<string, Type>([
  ['.png', 'png'],
  ['.webm', 'webm'],
])

function nothingYet(error: NodeJS.ErrnoException): [] {
  if (error.code === 'ENOENT') return []
  throw error
}
