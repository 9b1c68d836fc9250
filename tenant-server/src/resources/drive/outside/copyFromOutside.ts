import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { OUTSIDE_REFUSALS, type OutsideAnswer } from '../../../outside/fetchOutside.ts'
import type { ReceivedFile } from '../../files/FileStore.ts'
import { addEntry } from '../core/addEntry.ts'
import { addFileEntry } from '../core/addFileEntry.ts'
import { findParent } from '../core/destination.ts'
import type { Entry } from '../core/Entry.ts'
import type { OutsideItem, OutsideSource, UserCall } from './OutsideSource.ts'

/** Brings files and links of an outside source into a folder: all of them, or none. */
export async function copyFromOutside(
  call: UserCall,
  source: OutsideSource,
  ids: string[],
  folderId?: string,
): Promise<Entry[]> {
  // Before anything is fetched for a folder that takes nothing.
  findParent(call, { folderId })
  const fetched: { item: OutsideItem; file?: ReceivedFile }[] = []
  try {
    for (const id of ids) {
      const item = await source.details(id)
      if (!item.url) throw refusal(403, MESSAGE_KEYS.accessDenied)
      fetched.push({
        item,
        file: item.fileId ? await receive(call, await source.download(item.fileId), item.name) : undefined,
      })
    }
    return call.db.together(() =>
      fetched.map(({ item: { name, objectType, description, tags, url }, file }) => {
        const start = { name: name.slice(0, 255), folderId }
        if (file)
          return addFileEntry(call, call.files.keep(file), { ...start, objectType, properties: { description, tags } })
        return addEntry(call, { ...start, objectType: 'URL', properties: { description, tags, url } })
      }),
    )
  } finally {
    await Promise.all(fetched.map(({ file }) => file && call.files.discard(file)))
  }
}

export function receive({ files }: UserCall, answer: OutsideAnswer, name: string): Promise<ReceivedFile> {
  if (answer.status !== 200) throw refusal(400, OUTSIDE_REFUSALS.unreachable)
  return files.receive(answer.pieces, name)
}
