import { type FileHandle, mkdir, open, rm } from 'node:fs/promises'
import { dirname } from 'node:path'

/** The file of one recording. It grows slice by slice, and only by whole ones, so that it plays whenever it ends. */
export class RecordingFile {
  readonly path: string
  /** The first write that failed; later slices are not written, for they would follow a hole. */
  failure: unknown
  size = 0
  readonly closed: Promise<void>
  private tellClosed = () => {}
  private readonly file: Promise<FileHandle | undefined>
  private written: Promise<void>

  constructor(path: string) {
    this.path = path
    this.file = mkdir(dirname(path), { recursive: true })
      .then(() => open(path, 'wx'))
      .catch((error) => {
        this.failure = error
        return undefined
      })
    this.written = this.file.then(() => {})
    this.closed = new Promise((resolve) => {
      this.tellClosed = resolve
    })
  }

  append(slice: Uint8Array): Promise<void> {
    this.written = this.written.then(async () => {
      const file = await this.file
      if (!file || this.failure) return
      try {
        await file.appendFile(slice)
        this.size += slice.length
      } catch (error) {
        this.failure = error
        await file.truncate(this.size)
      }
    })
    return this.written
  }

  /** A recording without contents leaves no file. */
  async close(): Promise<void> {
    await this.written
    const file = await this.file
    await file?.close().catch((error) => {
      this.failure ??= error
    })
    if (file && this.size === 0) await rm(this.path, { force: true })
    this.tellClosed()
  }
}
