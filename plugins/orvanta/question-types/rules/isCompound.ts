import { rulesOf } from './kinds/rulesOf.ts'

/** Whether questions of the type are made of rows or slots. */
export function isCompound(typeId?: string): boolean {
  return rulesOf(typeId)?.isCompound ?? false
}
