import { parse, posix } from 'node:path'
import { refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { readZip } from '../../zip/readZip.ts'
import { endingOf } from '../conversions/formats.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import { partOf, START_PAGE } from './records.ts'

/** Browsers run and apply these only under their own types; pictures, sounds and fonts they tell by their bytes. */
const TYPES = new Map([
  ['html', 'text/html; charset=utf-8'],
  ['htm', 'text/html; charset=utf-8'],
  ['css', 'text/css'],
  ['js', 'text/javascript'],
  ['mjs', 'text/javascript'],
  ['json', 'application/json'],
  ['xml', 'application/xml'],
  ['svg', 'image/svg+xml'],
  ['wasm', 'application/wasm'],
  ...['png', 'jpeg', 'gif', 'webp'].map((ending) => [ending, `image/${ending}`] as const),
  ['jpg', 'image/jpeg'],
])

/** Stores an archive with a start page as a widget. Its files are unpacked once, and go with it. */
export async function addWidget(
  call: Actor & Pick<Means, 'files'>,
  file: ReceivedFile,
  folderId: string,
): Promise<Entry> {
  const { db, files } = call
  // Until it has an entry it is one of the unused files, so that what is unpacked from it stays meanwhile.
  const stored = files.keep(file)
  await readZip(files.pathOf(stored), async (zip) => {
    // Packing a folder puts all of it below that folder's name.
    const start = zip.names.includes(START_PAGE)
      ? START_PAGE
      : zip.names.find((name) => /^[^/]+\/index\.html$/.test(name))
    if (!start) throw refusal(400, 'error.widget.no.start.page').at('file')
    const root = start.slice(0, -START_PAGE.length)
    for (const name of zip.names.filter((one) => one.startsWith(root))) {
      const type = TYPES.get(endingOf(posix.basename(name))) ?? 'application/octet-stream'
      await files.variant(stored, partOf(name.slice(root.length)), async () => ({ bytes: zip.pieces(name), type }))
    }
  })
  return db.together(() => {
    const entry = addFileEntry(call, stored, { objectType: 'WIDGET', name: parse(file.name).name, folderId })
    db.run('INSERT INTO widget (entry_id) VALUES (?)', entry.id)
    return entry
  })
}
