import { type FileHandle, mkdir, open, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { RecordingClock } from './RecordingClock.ts'
import { lengthElement, reserveLength } from './recordingLength.ts'

/** The first slice may be as short as one byte; with so many the beginning is there. */
const beginningSize = 256

/** The file of one recording. It grows slice by slice, and only by whole ones, so that it plays whenever it ends. */
export class RecordingFile {
  readonly path: string
  readonly clock = new RecordingClock()
  /** The first write that failed; later slices are not written, for they would follow a hole. */
  failure: unknown
  /** Why nothing more came before the teacher has stopped it. */
  lost: Error | undefined
  size = 0
  readonly closed: Promise<void>
  private tellClosed = () => {}
  private readonly file: Promise<FileHandle | undefined>
  private written: Promise<void>
  /** What waits until the file's beginning is complete. */
  private beginning: Buffer | undefined = Buffer.alloc(0)
  private lengthPlace: number | undefined
  /** How much time the written slices take, in milliseconds. */
  private length = 0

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

  append(slice: Buffer): Promise<void> {
    const { milliseconds } = this.clock
    this.written = this.written.then(async () => {
      if (this.beginning) {
        this.beginning = Buffer.concat([this.beginning, slice])
        if (this.beginning.length < beginningSize) return
      }
      await this.write(this.takeBeginning() ?? slice)
      if (this.failure) return
      this.length = milliseconds
      // Nobody closes the file when the computer fails.
      await this.noteLength().catch(() => {})
    })
    return this.written
  }

  /** A recording without contents leaves no file. */
  async close(): Promise<void> {
    await this.written
    const rest = this.takeBeginning()
    if (rest?.length) await this.write(rest)
    const file = await this.file
    try {
      await this.noteLength()
      await file?.close()
      if (file && this.size === 0) await rm(this.path, { force: true })
    } catch (error) {
      this.failure ??= error
    }
    this.tellClosed()
  }

  private async noteLength(): Promise<void> {
    if (this.lengthPlace === undefined || this.size === 0) return
    const element = lengthElement(this.length)
    await (await this.file)?.write(element, 0, element.length, this.lengthPlace)
  }

  private takeBeginning(): Buffer | undefined {
    const { beginning } = this
    this.beginning = undefined
    const reserved = beginning && reserveLength(beginning)
    this.lengthPlace ??= reserved?.place
    return reserved?.bytes ?? beginning
  }

  private async write(bytes: Buffer): Promise<void> {
    const file = await this.file
    if (!file || this.failure) return
    try {
      await file.appendFile(bytes)
      this.size += bytes.length
    } catch (error) {
      this.failure = error
      // A drive that was taken away can't be cut to whole slices either.
      await file.truncate(this.size).catch(() => {})
    }
  }
}
