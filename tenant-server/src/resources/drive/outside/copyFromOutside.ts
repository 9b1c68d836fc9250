/*
 * Copies items from an outside source into a folder in two phases: first everything is fetched,
 * then everything is stored. The function prepare calls itself for the remaining ids and collects
 * one store function per item; the innermost call runs them all inside a single db.together. A
 * failure while fetching thus comes before any entry is added.
 */
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { spendOnFiles } from '../../../http/DailyAllowance.ts'
import { refusal } from '../../../http/refusal.ts'
import { OUTSIDE_REFUSALS, type OutsideAnswer } from '../../../outside/fetchOutside.ts'
import type { ReceivedFile } from '../../files/FileStore.ts'
import { addEntry } from '../core/addEntry.ts'
import { addFileEntry } from '../core/addFileEntry.ts'
import { type Destination, findParent } from '../core/destination.ts'
import type { Entry } from '../core/Entry.ts'
import { exportedKinds } from './exportedKinds.ts'
import type { OutsideSource, UserCall } from './OutsideSource.ts'

/** Brings items of an outside source into a folder: all of them, or none. */
export async function copyFromOutside(
  call: UserCall,
  source: OutsideSource,
  ids: string[],
  folderId?: string,
): Promise<Entry[]> {
  // Before anything is fetched for a folder that takes nothing.
  findParent(call, { folderId })
  return prepare(call, source, ids, (stores) => call.db.together(() => stores.map((store) => store({ folderId }))))
}

type Store = (destination: Destination) => Entry

/** Fetches the items one by one, and keeps them all ready for the time of `use`. */
async function prepare(
  call: UserCall,
  source: OutsideSource,
  [id, ...rest]: string[],
  use: (stores: Store[]) => Entry[],
): Promise<Entry[]> {
  if (id === undefined) return use([])
  // With ids a and b, the file of a stays open while b is fetched, and then use gets both stores
  // in the order of the ids.
  const goOn = (store: Store) => prepare(call, source, rest, (stores) => use([store, ...stores]))
  const { name: wholeName, objectType, description, tags, url, fileId, exportPath } = await source.details(id)
  const name = wholeName.slice(0, 255)
  const kind = exportedKinds()[objectType]
  // A folder of a cloud drive has neither a url nor an export path, so it is refused here, and the
  // whole copy with it.
  const mayHave = url || (exportPath && kind && (!kind.permission || call.user.permissions.includes(kind.permission)))
  if (!mayHave) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const answer = await (fileId ? source.download(fileId) : exportPath ? source.export?.(exportPath) : undefined)
  // Without a file or an export to fetch, the item is kept as a link.
  if (!answer)
    return goOn((place) =>
      addEntry(call, { ...place, name, objectType: 'URL', properties: { description, tags, url } }),
    )
  const file = await receive(call, answer, name)
  try {
    spendOnFiles(call, file.size)
    // The await matters: without it, finally would discard the file before the stores have run.
    if (kind) return await kind.read(call, file.path, goOn)
    return await goOn((place) =>
      addFileEntry(call, call.files.keep(file), { ...place, name, objectType, properties: { description, tags } }),
    )
  } finally {
    await call.files.discard(file)
  }
}

export function receive({ files }: UserCall, answer: OutsideAnswer, name: string): Promise<ReceivedFile> {
  if (answer.status !== 200) throw refusal(400, OUTSIDE_REFUSALS.unreachable)
  return files.receive(answer.pieces, name)
}
