/*
 * Keeps documents in memory and writes the whole list to local storage after each change, if a
 * storage key is connected. Connect first, then call `sync`: connecting alone loads nothing, and
 * the first change would overwrite what is stored. The changing methods are async but do their
 * work before they return, so a caller sees the result without awaiting.
 */
import { deepcopy } from './deepcopy.ts'
import { LegacyStorageHelper } from './StorageHelper.ts'

export type Stored<T> = T & { _id: string }

const STORAGE_KEY = 'ov-local-collection'

/** A list of documents that takes effect at once and mirrors itself into the browser's local storage. */
export class LocalCollection<T extends object> {
  private documents: Stored<T>[] = []
  private storageKey: string | undefined

  static connectToLocalStorage<T extends object>(collection: LocalCollection<T>, key = STORAGE_KEY): void {
    collection.storageKey = key
  }

  /** Loads what is stored. A broken value counts as none. */
  sync(): void {
    if (this.storageKey) this.documents = LegacyStorageHelper.getValue(this.storageKey) ?? []
  }

  async put(document: T): Promise<Stored<T>> {
    // The new `_id` comes last, so it wins over one that the document brings along.
    const stored = { ...deepcopy(document), _id: this.nextId() }
    this.save([...this.documents, stored])
    return stored
  }

  /**
   * An unknown `_id` changes no document and adds none.
   */
  async replace(document: Stored<T>): Promise<void> {
    this.save(this.documents.map((old) => (old._id === document._id ? deepcopy(document) : old)))
  }

  async delete(id: string): Promise<void> {
    this.save(this.documents.filter(({ _id }) => _id !== id))
  }

  get(predicate: (document: Stored<T>) => boolean): Stored<T>[] {
    return this.documents.filter(predicate)
  }

  list(): Stored<T>[] {
    return [...this.documents]
  }

  /**
   * One more than the highest number: '1' and '4' give '5', an empty list gives '1'. Once the
   * highest is deleted, its number is given out again.
   */
  private nextId(): string {
    return String(Math.max(0, ...this.documents.map(({ _id }) => Number(_id))) + 1)
  }

  private save(documents: Stored<T>[]): void {
    this.documents = documents
    if (this.storageKey) LegacyStorageHelper.setValue(this.storageKey, documents)
  }
}
