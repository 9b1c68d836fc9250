import { randomUUID } from 'node:crypto'
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import {
  access,
  constants,
  copyFile,
  cp,
  mkdir,
  open,
  readdir,
  readFile,
  rename,
  rm,
  stat,
  writeFile,
} from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { DEEPEST_JSON, nestsDeeperThan } from '#foundation/records/nestsDeeperThan.ts'
import { removePatiently } from '#host/main/removePatiently.ts'
import { replaceFile, unfinishedPath } from '#host/main/replaceFile.ts'
import { logService } from '../LogService.ts'
import { inTurn } from './inTurn.ts'
import { ServiceFailure } from './ServiceFailure.ts'

interface Encoding {
  encoding?: BufferEncoding
}

interface Writing extends Encoding {
  /** Bytes. What is longer is refused as `TOO_LONG`, and the file stays as it was. */
  longest?: number
}

/** Bytes. With one lesson in each class, a teacher writes ten million in an hour. */
const LARGEST_JSON = 128 * 1024 * 1024

/** The shell's way to the disk. What it writes is whole or not there, and writes to one file follow each other. */
export const FileSystemUtils = {
  async listSubDirectories(folder: string): Promise<string[]> {
    const entries = await readdir(folder, { withFileTypes: true })
    return entries.filter((entry) => entry.isDirectory()).map(({ name }) => name)
  },

  async emptyDirectory(folder: string): Promise<void> {
    await mkdir(folder, { recursive: true })
    await Promise.all((await readdir(folder)).map((name) => FileSystemUtils.removeDirectory(join(folder, name))))
  },

  /** A file or a whole folder; one that is missing is no failure. */
  removeDirectory: removePatiently,

  readFile: readFile as {
    (path: string, options: BufferEncoding | { encoding: BufferEncoding }): Promise<string>
    (path: string): Promise<Buffer>
  },

  readFileSync: readFileSync as {
    (path: string, options: BufferEncoding | { encoding: BufferEncoding }): string
    (path: string): Buffer
  },

  /** Nothing for an empty file. */
  async readJSONFile<Value = unknown>(path: string, { encoding = 'utf8' }: Encoding = {}): Promise<Value | undefined> {
    if ((await stat(path)).size > LARGEST_JSON) throw new Error(`${path} is too long to be read`)
    return parseJSON(await readFile(path, encoding)) as Value | undefined
  },

  /** The file's folder must exist. What is only needed for a moment need not be safe from a power cut: `flush` false. */
  writeFile(
    path: string,
    data: string | Uint8Array,
    { encoding = 'utf8', flush = true }: Encoding & { flush?: boolean } = {},
  ): Promise<void> {
    return inTurn(path, () => write(path, data, encoding, flush))
  },

  writeFileSync(path: string, data: string | Uint8Array, { encoding = 'utf8' }: Encoding = {}): void {
    const newFile = unfinishedPath(path)
    try {
      writeFileSync(newFile, data, { encoding, flush: true })
      renameSync(newFile, path)
    } catch (error) {
      rmSync(newFile, { force: true })
      throw error
    }
  },

  async writeJSONFile(path: string, value: unknown, { longest = Infinity, ...encoding }: Writing = {}): Promise<void> {
    const text = JSON.stringify(value) ?? ''
    if (Buffer.byteLength(text) > longest) throw new ServiceFailure('TOO_LONG', `${path} would be too long`)
    await FileSystemUtils.writeFile(path, text, encoding)
  },

  /**
   * Reads a document, changes it and writes it back before anybody else may. A missing file counts as nothing, and so
   * does one that can't be parsed: it is kept beside the new one.
   */
  changeJSONFile<Value>(path: string, change: (value: Value | undefined) => Value): Promise<Value> {
    return inTurn(path, async () => {
      await mkdir(dirname(path), { recursive: true })
      const value = change((await readOrSetAside(path)) as Value | undefined)
      await write(path, JSON.stringify(value) ?? '', 'utf8')
      return value
    })
  },

  /** A file or a whole folder. */
  async copyFile(source: string, destination: string): Promise<void> {
    await mkdir(dirname(destination), { recursive: true })
    if ((await stat(source)).isDirectory()) await cp(source, destination, { recursive: true })
    else await inTurn(destination, () => replaceFile(destination, (newFile) => copyFile(source, newFile)))
  },

  copyDirectory: (source: string, destination: string) => FileSystemUtils.copyFile(source, destination),

  async createTempDirectory(): Promise<string> {
    const folder = join(tmpdir(), randomUUID())
    // Other accounts of this computer see it, too.
    await mkdir(folder, { mode: 0o700 })
    return folder
  },

  async ensureFile(path: string): Promise<string> {
    await mkdir(dirname(path), { recursive: true })
    await (await open(path, 'a')).close()
    return path
  },

  async ensureFolder(path: string): Promise<string> {
    await mkdir(path, { recursive: true })
    return path
  },

  async hasWriteAccess(folder: string): Promise<void> {
    try {
      if (process.platform === 'win32') await tryToWrite(folder)
      else await access(folder, constants.W_OK)
    } catch (error) {
      throw new ServiceFailure('NO_WRITE_ACCESS', `${folder} can't be written`, error)
    }
  },
}

function write(path: string, data: string | Uint8Array, encoding: BufferEncoding, flush = true): Promise<void> {
  return replaceFile(path, (newFile) => writeFile(newFile, data, { encoding, flush }))
}

function parseJSON(text: string): unknown {
  if (!text) return undefined
  // Somebody else may have made the file: a few packed kilobytes can hold more records than there is memory for.
  if (nestsDeeperThan(DEEPEST_JSON, text)) throw new Error('The document holds too many records')
  const value: unknown = JSON.parse(text)
  if (process.platform !== 'win32') turnSlashes(value)
  return value
}

/** Lessons from Windows name their files with a backslash after the folder. */
function turnSlashes(value: unknown): void {
  if (typeof value !== 'object' || value === null) return
  if ('path' in value && typeof value.path === 'string') value.path = value.path.replace('\\', '/')
  for (const member of Object.values(value)) turnSlashes(member)
}

async function readOrSetAside(path: string): Promise<unknown> {
  let text: string
  try {
    text = await readFile(path, 'utf8')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
    throw error
  }
  try {
    return parseJSON(text)
  } catch (error) {
    const aside = `${path}.broken-${Date.now()}`
    logService.error(`FileSystemUtils -> changeJSONFile: ${path} can't be read and is kept as ${aside}`, error)
    await rename(path, aside)
    return undefined
  }
}

/** Only an attempt tells whether Windows lets the user write here. */
async function tryToWrite(folder: string): Promise<void> {
  const file = join(folder, `${randomUUID()}.tmp`)
  await writeFile(file, '', { flag: 'wx' })
  await rm(file, { force: true }).catch(() => {})
}
