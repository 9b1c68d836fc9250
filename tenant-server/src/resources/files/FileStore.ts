import { generateHouseId } from '#foundation/users/houseIds.ts'
import { FileAnswer, type FileOptions } from '../../http/FileAnswer.ts'
import type { Disk } from '../../store/Disk.ts'
import type { Store } from '../../store/Store.ts'
import { workingFor } from '../../work/workingFor.ts'
import { type CommonWork, workTogether } from '../../work/workTogether.ts'
import { type Arrived, ByteFolder } from './ByteFolder.ts'
import { forgetUnusedFiles } from './forgetUnusedFiles.ts'
import { judgeType } from './judgeType.ts'
import { type Content, findFile, findVariant, insertFile, NO_BYTES, type StoredFile } from './records.ts'

/** A file that can be read at its `path` until it is kept or discarded. */
export interface ReceivedFile extends Arrived, Content {
  name: string
}

type Keeping = Partial<Pick<StoredFile, 'id' | 'name' | 'ownerId' | 'isPublic'>>
type Source = Buffer | AsyncIterable<Buffer>
type MakeVariant = () => Promise<{ bytes: Source; type: string } | undefined>

interface Making extends CommonWork<Promise<Content | undefined>> {
  /** Somebody else's is there sooner. */
  end: (made: Content) => void
}

/** A school's files: their rows in the store, their bytes in a folder. */
export class FileStore {
  private readonly db: Store
  private readonly now: () => number
  private readonly bytes: ByteFolder
  private readonly disk: Disk | undefined
  private readonly beingMade = new Map<string, Making>()

  /** Without a folder the bytes last until it is closed. */
  constructor(db: Store, now: () => number, folder?: string, disk?: Disk) {
    this.db = db
    this.now = now
    this.disk = disk
    this.bytes = new ByteFolder(folder, disk)
    this.moveBytesOutOfStore()
    this.bytes.write(Buffer.alloc(0))
  }

  /** Takes bytes in without holding the server up, and judges their type. `keep` it or not, then `discard` it. */
  async receive(source: Source, name: string): Promise<ReceivedFile> {
    const arrived = await this.arrive(source)
    return { ...arrived, name, type: await judgeType(arrived.path, name) }
  }

  /** Makes a received file one of the school's. Reference it in the same transaction, or it goes after a week. */
  keep(received: ReceivedFile, keeping: Keeping = {}): StoredFile {
    this.bytes.place([received])
    return this.record(received, keeping)
  }

  /** The same for many. Nobody is served while the disk writes their names, which it does only once for all. */
  keepAll(all: readonly { id: string; file: ReceivedFile }[], ownerId: string): void {
    this.bytes.place(all.map(({ file }) => file))
    for (const { id, file } of all) this.record(file, { id, ownerId })
  }

  /** Gives a file the bytes for which it has waited. */
  fill(id: string, received: ReceivedFile): void {
    const { hash, type, size } = received
    this.bytes.place([received])
    this.db.run('UPDATE resource_file SET hash = ?, type = ?, size = ? WHERE id = ?', hash, type, size, id)
  }

  /** Removes what is left of a received file, also when it was kept. */
  discard({ path }: Arrived): Promise<void> {
    return this.bytes.discard(path)
  }

  /** Keeps a few bytes of our own at once, such as the pictures of a seed. */
  add(bytes: Buffer | string, file: Keeping & Pick<StoredFile, 'type' | 'name'>): StoredFile {
    const content = Buffer.from(bytes)
    return this.record({ ...file, hash: this.bytes.write(content), size: content.length }, file)
  }

  /** Where the bytes lie, for reading only. */
  pathOf({ hash }: Content): string {
    return this.bytes.pathOf(hash)
  }

  /** What a row answers to send the bytes. The row has asked whether its caller may have them. */
  answer(content: Content, options?: FileOptions): FileAnswer {
    return new FileAnswer(content.type, { path: this.pathOf(content), tag: content.hash }, options)
  }

  /** Something made from a file, such as its "CONVERTED" form. It is made once, for all copies and all who wait. */
  async variant(source: Content, kind: string, make: MakeVariant): Promise<Content | undefined> {
    const known = findVariant(this.db, source, kind)
    if (known) return known
    // What a learner asks for may wait behind all that other learners do. No teacher waits with it, but a class gets hers.
    const key = `${source.hash} ${kind} ${workingFor.getStore()?.isStaff !== false}`
    const begun = this.beingMade.get(key)
    begun?.join()
    return (begun ?? this.beginVariant(key, () => this.makeVariant(source, kind, make))).result
  }

  /** Removes a file at once that must not wait for its week, such as a list of passwords. Never inside a transaction. */
  remove(id: string): void {
    const file = findFile(this.db, id)
    if (!file) return
    this.db.run('DELETE FROM resource_file WHERE id = ?', id)
    this.removeIfUnused(file.hash)
  }

  /**
   * Removes the files that nothing has used for a week, and all bytes that belong to no file. It fails at its end when some
   * couldn't be removed, such as those that are open on Windows. They go the next time.
   */
  async sweep(): Promise<void> {
    await forgetUnusedFiles(this.db, this.now())
    await this.bytes.clear()
    const failures: unknown[] = []
    for await (const hash of this.bytes.hashes()) {
      try {
        this.removeIfUnused(hash)
      } catch (error) {
        failures.push(error)
      }
    }
    if (failures.length > 0) throw new Error(`${failures.length} of the files can't be removed yet: ${failures[0]}`)
  }

  close(): void {
    this.bytes.close()
  }

  private arrive(source: Source): Promise<Arrived> {
    return this.bytes.receive(Buffer.isBuffer(source) ? inPieces(source) : source)
  }

  private record(content: Omit<ReceivedFile, 'path'>, keeping: Keeping): StoredFile {
    const { hash, type, size } = content
    const { id = generateHouseId(), name = content.name, ownerId = null, isPublic = false } = keeping
    return insertFile(this.db, { id, hash, type, size, name, ownerId, isPublic, createdAt: this.now() })
  }

  private beginVariant(key: string, make: () => Promise<Content | undefined>): Making {
    let end = (_made: Content) => {}
    const others = new Promise<Content>((resolve) => {
      end = resolve
    })
    const { result: own, ...work } = workTogether(make)
    const result = Promise.race([own, others]).finally(() => {
      this.beingMade.delete(key)
      work.leaveAll()
    })
    const making = { ...work, result, end }
    this.beingMade.set(key, making)
    return making
  }

  private async makeVariant(source: Content, kind: string, make: MakeVariant): Promise<Content | undefined> {
    // A document may take minutes and much room of its own before there is anything to keep.
    this.disk?.requireRoom()
    const made = await make()
    if (!made) return undefined
    const arrived = await this.arrive(made.bytes)
    const { hash } = arrived
    // A teacher and a class may have had it made at the same time.
    const first = findVariant(this.db, source, kind)
    if (!first) {
      this.bytes.place([arrived])
      this.db.run('INSERT INTO file_variant VALUES (?, ?, ?, ?)', source.hash, kind, hash, made.type)
    }
    await this.discard(arrived)
    const content = first ?? { hash, type: made.type }
    for (const isStaff of [true, false]) this.beingMade.get(`${source.hash} ${kind} ${isStaff}`)?.end(content)
    return content
  }

  private removeIfUnused(hash: string): void {
    if (hash === NO_BYTES) return
    const sql = 'SELECT 1 FROM resource_file WHERE hash = ? UNION ALL SELECT 1 FROM file_variant WHERE hash = ?'
    if (!this.db.one(sql, hash, hash)) this.bytes.remove(hash)
  }

  private moveBytesOutOfStore(): void {
    const next = () => this.db.one<{ id: string; bytes: Buffer }>('SELECT id, bytes FROM file_to_move')
    for (let file = next(); file; file = next()) {
      this.db.run('UPDATE resource_file SET hash = ? WHERE id = ?', this.bytes.write(file.bytes), file.id)
      this.db.run('DELETE FROM file_to_move WHERE id = ?', file.id)
    }
  }
}

/** Hashing a large buffer in one go would hold the server up. */
function* inPieces(bytes: Buffer): Iterable<Buffer> {
  const size = 1 << 20
  for (let at = 0; at < bytes.length; at += size) yield bytes.subarray(at, at + size)
}
