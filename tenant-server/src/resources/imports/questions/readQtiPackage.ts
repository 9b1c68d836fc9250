import { posix } from 'node:path'
import { unescape as decode } from 'node:querystring'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { inWorker } from '../../../work/inWorker.ts'
import type { Zip } from '../../../zip/readZip.ts'
import type { ImportJob } from '../lessonImport.ts'
import { MOST_QUESTIONS, type Reading } from './Draft.ts'

/** Bytes of a manifest or an item. Those of a thousand questions have less than a tenth. */
const LONGEST_TEXT = 16 * 1024 * 1024
const MANIFEST = 'imsmanifest.xml'

/** The questions of a QTI 2 package, in the order of its test. Their pictures become the user's files. */
export async function readQtiPackage(job: ImportJob, zip: Zip): Promise<Reading> {
  const reading: Reading = { drafts: [], reasons: [] }
  const kept = new Map<string, string | undefined>()
  for (const path of await listItems(zip)) {
    const { title, draft, pictures } = await inWorker('readQtiItem', await readText(zip, path))
    const at = title?.slice(0, 100) || posix.basename(path)
    if (typeof draft === 'string') {
      reading.reasons.push({ key: `error.import.item.${draft}`, at })
      continue
    }
    const places = pictures.map((address) => resolve(path, address))
    for (const place of places) {
      if (!kept.has(place)) kept.set(place, await keepPicture(job, zip, place))
      // The others are of no use, and an item may name a million.
      if (!kept.get(place)) break
    }
    const addresses = places.map((place) => kept.get(place))
    if (addresses.includes(undefined)) {
      reading.reasons.push({ key: 'error.import.item.no.picture', at })
      continue
    }
    const show = (text: string) => text.replace(/(?<=<img src=")picture:(\d+)/g, (_, index) => addresses[index] ?? '')
    const options = draft.options.map((option) => ({ ...option, text: show(option.text) }))
    reading.drafts.push({ ...draft, text: show(draft.text), options })
  }
  return reading
}

async function listItems(zip: Zip): Promise<string[]> {
  const listedIn = async (path: string) => {
    const { tests, items } = await inWorker('listQtiFiles', await readText(zip, path))
    return { tests: tests.map((one) => resolve(path, one)), items: items.map((one) => resolve(path, one)) }
  }
  const manifest = zip.names.find((name) => posix.basename(name) === MANIFEST)
  if (!manifest) throw refusal(400, 'error.import.no.manifest')
  const { tests, items } = await listedIn(manifest)
  const ordered = tests[0] ? (await listedIn(tests[0])).items : []
  const all = [...new Set([...ordered, ...items])]
  const [, version] = (all.length === 0 && /imsqti_(?:\w{1,30}_)?xmlv([13])/.exec(await readText(zip, manifest))) || []
  if (version) throw refusal(400, version === '1' ? 'error.import.qti.version' : 'error.import.qti.version3')
  if (all.length > MOST_QUESTIONS) throw refusal(400, 'error.import.too.many.questions')
  return all
}

/** Its address, or nothing when the package holds no such picture. Should no assessment come, it goes as unused. */
async function keepPicture({ files, user }: ImportJob, zip: Zip, path: string): Promise<string | undefined> {
  if (!zip.names.includes(path)) return undefined
  const file = await files.receive(zip.pieces(path), posix.basename(path))
  try {
    return file.type.startsWith('image/') ? downloadPath(files.keep(file, { ownerId: user.id }).id) : undefined
  } finally {
    await files.discard(file)
  }
}

/** A missing file reads as an empty one. */
async function readText(zip: Zip, path: string): Promise<string> {
  if (!zip.names.includes(path)) return ''
  const bytes = await zip.bytes(path)
  if (bytes.length > LONGEST_TEXT) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  return new TextDecoder().decode(bytes)
}

function resolve(from: string, address: string): string {
  return posix.join(posix.dirname(from), decode(address))
}
