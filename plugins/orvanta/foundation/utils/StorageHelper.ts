import { ErrorLog } from './ErrorLog.ts'

/** JSON values in the browser's local storage. */
export class JsonStorage {
  private readonly dropsBroken: boolean
  /** What a full device had no room for. */
  private readonly left = new Map<string, string>()

  /** A stored text that is no JSON is removed and counts as no value, or makes `getValue` fail. */
  constructor({ dropsBroken }: { dropsBroken: boolean }) {
    this.dropsBroken = dropsBroken
  }

  // biome-ignore lint/suspicious/noExplicitAny: the caller knows what it stored under its key
  getValue<T = any>(key: string | number): T | undefined {
    const text = this.left.get(String(key)) ?? localStorage.getItem(String(key))
    if (text === null || text === 'undefined') return undefined
    try {
      return JSON.parse(text)
    } catch (error) {
      if (!this.dropsBroken) throw error
      this.removeValue(key)
      return undefined
    }
  }

  /** On a device that is full, the value lasts until the page is closed. */
  setValue(key: string | number, value: unknown): void {
    const text = String(JSON.stringify(value))
    try {
      localStorage.setItem(String(key), text)
      this.left.delete(String(key))
    } catch (error) {
      this.left.set(String(key), text)
      ErrorLog.warn('JsonStorage -> setValue', error)
    }
  }

  removeValue(key: string | number): void {
    localStorage.removeItem(String(key))
    this.left.delete(String(key))
  }

  // biome-ignore lint/suspicious/noExplicitAny: as above
  getValueFromObject<T = any>(key: string | number, field: string | number): T | undefined {
    return this.getObject(key)[field] as T | undefined
  }

  pushValueToObject(key: string | number, field: string | number, value: unknown): void {
    this.setValue(key, { ...this.getObject(key), [field]: value })
  }

  removeValueFromObject(key: string | number, field: string | number): void {
    const { [field]: removed, ...rest } = this.getObject(key)
    if (removed !== undefined) this.setValue(key, rest)
  }

  /** Empties the whole storage of this origin, not only what was stored here. */
  clear(): void {
    localStorage.clear()
  }

  private getObject(key: string | number): Record<string | number, unknown> {
    return this.getValue(key) ?? {}
  }
}

export const StorageHelper = new JsonStorage({ dropsBroken: false })
/** The one of the older screens, which start afresh when a stored value is broken. */
export const LegacyStorageHelper = new JsonStorage({ dropsBroken: true })
