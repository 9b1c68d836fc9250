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

  /**
   * Keeps nothing where the system has no key store, nor what nobody wants any more: the system may have asked for
   * its password first.
   */
  async setProtectedValue(key: string, value: unknown, isWanted = () => true): Promise<void> {
    this.removeValue(key)
    const stored = await this.protection.protect(JSON.stringify(value))
    if (stored !== undefined && isWanted()) this.setValue(key, stored)
  }

  /** Whether the system keeps secrets for this user. */
  async canProtect(): Promise<boolean> {
    return (await this.protection.protect('')) !== undefined
  }
}

export const LocalStore = new ShellStore({ dropsBroken: true })
