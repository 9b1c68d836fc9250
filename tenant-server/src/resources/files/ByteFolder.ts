import { createHash, randomUUID } from 'node:crypto'
import {
  closeSync,
  createWriteStream,
  existsSync,
  fsyncSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { opendir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { Disk } from '../../store/Disk.ts'
import { workingFor } from '../../work/workingFor.ts'

/** Bytes that have arrived whole, and wait to be placed or thrown away. */
export interface Arrived {
  path: string
  hash: string
  size: number
}

/** A folder of files that are named by the hash of their bytes. None has its name before it is whole and on the disk. */
export class ByteFolder {
  private readonly folder: string
  private readonly incoming: string
  private readonly lasts: boolean
  private readonly disk: Disk | undefined
  /** Paths of what was thrown away while somebody still read it, as Windows then keeps it. */
  private readonly left = new Set<string>()

  /** Without a folder it takes a temporary one, which goes when it is closed. */
  constructor(folder?: string, disk?: Disk) {
    this.disk = disk
    this.lasts = folder !== undefined
    this.folder = folder ?? mkdtempSync(join(tmpdir(), 'orvanta-files-'))
    this.incoming = join(this.folder, 'incoming')
    // Whatever was arriving when the server last ended will never be whole.
    rmSync(this.incoming, { recursive: true, force: true })
    mkdirSync(this.incoming, { recursive: true, mode: 0o700 })
  }

  pathOf(hash: string): string {
    return join(this.folder, hash)
  }

  /** Writes bytes as they come. When they break off, nothing stays. */
  async receive(source: AsyncIterable<Buffer> | Iterable<Buffer>): Promise<Arrived> {
    const path = join(this.incoming, randomUUID())
    const hash = createHash('sha256')
    const target = createWriteStream(path, { flush: this.lasts, mode: 0o600 })
    const { disk } = this
    const sender = workingFor.getStore()
    const hashed = async function* () {
      for await (const piece of source) {
        // Files that hardly go on, or come under thousands of names, make room again before they fill the disk.
        disk?.requireRoom(sender)
        hash.update(piece)
        yield piece
      }
    }
    try {
      await pipeline(hashed, target)
    } catch (error) {
      // One that is still being opened would otherwise appear after it was removed.
      if (!target.closed) await new Promise<void>((resolve) => target.once('close', resolve))
      await rm(path, { force: true })
      throw error
    }
    return { path, hash: hash.digest('hex'), size: target.bytesWritten }
  }

  /** Writes a few bytes at once, and gives their hash. */
  write(bytes: Buffer): string {
    const hash = createHash('sha256').update(bytes).digest('hex')
    if (existsSync(this.pathOf(hash))) return hash
    this.disk?.requireRoom()
    const path = join(this.incoming, randomUUID())
    try {
      writeFileSync(path, bytes, { flush: this.lasts, mode: 0o600 })
    } catch (error) {
      rmSync(path, { force: true })
      throw error
    }
    this.place([{ path, hash, size: bytes.length }])
    return hash
  }

  place(all: readonly Arrived[]): void {
    let isKnown = true
    for (const { path, hash } of all) {
      if (existsSync(this.pathOf(hash))) continue
      renameSync(path, this.pathOf(hash))
      isKnown = false
    }
    // The new names must reach the disk before the rows that rely on them. Windows can't be asked for that.
    if (isKnown || !this.lasts || process.platform === 'win32') return
    const folder = openSync(this.folder, 'r')
    try {
      fsyncSync(folder)
    } finally {
      closeSync(folder)
    }
  }

  /** Throws away what has arrived. Nobody fails for it: what is still being read goes with the next `clear`. */
  async discard(path: string): Promise<void> {
    await rm(path, { force: true }).then(
      () => this.left.delete(path),
      () => this.left.add(path),
    )
  }

  async clear(): Promise<void> {
    for (const path of this.left) await this.discard(path)
  }

  async *hashes(): AsyncIterable<string> {
    for await (const { name } of await opendir(this.folder)) if (/^[\da-f]{64}$/.test(name)) yield name
  }

  remove(hash: string): void {
    rmSync(this.pathOf(hash), { force: true })
  }

  close(): void {
    if (!this.lasts) rmSync(this.folder, { recursive: true, force: true, maxRetries: 3 })
  }
}
