import { inWorker } from '../../work/inWorker.ts'
import type { readSheet, Sheet } from './readSheet.ts'

/** `readSheet`, in another thread: a small file may hold a million empty cells, which take seconds. */
export async function readSheetAside<Column extends string>(
  ...[file, columns, keys, fault]: Parameters<typeof readSheet<Column>>
): Promise<Sheet<Column>> {
  // It has cells of these very columns only.
  return (await inWorker('readSheet', file, columns, keys, fault)) as Sheet<Column>
}
