import { randomUUID } from 'node:crypto'

/** A new id in the form of every id in the school's data: 32 hexadecimal digits. */
export function newHouseId(): string {
  return randomUUID().replaceAll('-', '')
}
