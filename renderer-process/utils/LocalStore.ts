import { JsonStorage } from '#foundation/utils/StorageHelper.ts'
import type { Protection } from '#main-process/services/protection.ts'
import { host } from '../host.ts'

/** JSON values in the local storage that all of the shell's pages share. */
class ShellStore extends JsonStorage {
  private readonly protection = host.service<Protection>('protection')

  /** A member that is empty, false or 0 stays. */
  override removeValueFromObject(key: string | number, member: string | number): void {
    if (this.getValueFromObject(key, member)) super.removeValueFromObject(key, member)
  }

  /** A value that `setProtectedValue` has stored; none when only another user or computer could read it. */
  async getProtectedValue<Value>(key: string): Promise<Value | undefined> {
    const stored = this.getValue(key)
    const text = typeof stored === 'string' ? await this.protection.reveal(stored) : undefined
    return text === undefined ? undefined : JSON.parse(text)
  }

  /** Keeps nothing where the system has no key store. */
  async setProtectedValue(key: string, value: unknown): Promise<void> {
    this.removeValue(key)
    const stored = await this.protection.protect(JSON.stringify(value))
    if (stored !== undefined) this.setValue(key, stored)
  }
}

export const LocalStore = new ShellStore({ dropsBroken: true })
