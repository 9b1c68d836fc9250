import type { ComponentBlob } from './Component.ts'

/** A stroke without a colour takes ink away. */
export function isEraser({ blob }: { blob?: Pick<ComponentBlob, '__groups'> }): boolean {
  const groups = blob?.__groups
  return Array.isArray(groups) && groups.length > 0 && groups.every((group) => !group?.fill)
}
