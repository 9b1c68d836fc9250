import { extname } from 'node:path'
import { z } from 'zod'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type FileAnswer, redirectTo } from '../../http/FileAnswer.ts'
import { id } from '../../http/fields.ts'
import { inSteps } from '../../http/inSteps.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { isPreviewPage } from '../marketplace/rights.ts'
import { type FileReader, mayOpenFile } from './grounds.ts'
import { isLight } from './isLight.ts'
import { type Content, findFile, findVariant, type StoredFile } from './records.ts'
import { besideOwn, isPhone, shownPicture, smallPicture } from './shownPicture.ts'
import { whenFetched } from './webPictures.ts'

/** The files that pages show by plain address. */
export const files = resource({
  'GET /resource/downloadResourceFile': {
    access: 'public',
    query: {
      resourceId: id,
      resourceFileType: z.enum(['THUMBNAIL', 'CONVERTED']).optional(),
      framed: z.boolean().optional(),
      /** Somebody saves the file from the drive, where it may have another name by now. */
      forceSave: z.boolean().optional(),
    },
    answer: async (call) => {
      const { resourceId, resourceFileType, framed, forceSave } = call.query
      const found = requireFile(call, resourceId, resourceFileType === 'THUMBNAIL' ? 1 : undefined)
      const file = await whenFetched(call, found)
      if (!file) return redirectTo(`?${new URLSearchParams(JSON.parse(JSON.stringify(call.query)))}`)
      // A frame shows no attachment. The answer's sandbox still keeps the page from running.
      if (framed && !resourceFileType && file.type.startsWith('text/html'))
        return call.files.answer(file, { headers: { 'Content-Disposition': 'inline' } })
      // Whatever a card or a text has written into the address of a picture, no page saves one that it shows.
      if (forceSave && !resourceFileType && !isForPage(call))
        return call.files.answer(file, { name: nameInDrive(call.db, file), headers: { 'Cache-Control': 'no-cache' } })
      if (!resourceFileType) return (await answerPicture(call, file)) ?? call.files.answer(file, { name: file.name })
      const answerVariant = (variant?: Content) => {
        if (!variant) throw refusal(400, 'error.resource.not.found').at('resourceFileType')
        return call.files.answer(variant)
      }
      if (resourceFileType === 'CONVERTED') return answerVariant(findVariant(call.db, file, resourceFileType))
      return inSteps(`thumbnail ${file.id}`, call.query, () =>
        besideOwn(call.db, file, async () => answerVariant(await smallPicture(call, file))),
      )
    },
  },
})

/** With the file's own ending, so that the right program opens it. */
function nameInDrive(db: Store, { id: fileId, name }: StoredFile): string {
  const given = findEntry(db, fileId)?.name.trim() || name
  const ending = extname(name)
  return given.toLowerCase().endsWith(ending.toLowerCase()) ? given : given + ending
}

const isForPage = ({ headers }: Call) => headers.accept?.startsWith('image/') === true

/** Whoever saves a picture gets it as it is; pages show what any of them can. Nothing where that is the same. */
async function answerPicture(call: Call & { query: object }, file: StoredFile): Promise<FileAnswer | undefined> {
  const onPhone = isForPage(call) && isPhone(call.headers)
  if (!onPhone && (await isLight(call.files, file))) return undefined
  const headers = { Vary: 'Origin, Cookie, Accept' }
  if (!isForPage(call)) return call.files.answer(file, { name: file.name, headers })
  const draw = async () => {
    const shown = await shownPicture(call, file, onPhone)
    if (!shown) throw refusal(400, 'error.resource.not.found').at('resourceId')
    return call.files.answer(shown, { headers })
  }
  return inSteps(`picture ${file.id} ${onPhone}`, call.query, () => besideOwn(call.db, file, draw))
}

/** The file of an id, for a reader who may open it, or see the picture of this page of it. */
export function requireFile(reader: FileReader, fileId: string, pageNumber = 0): StoredFile {
  const file = findFile(reader.db, fileId)
  if (!file) throw refusal(400, 'error.resource.not.found').at('resourceId')
  if (!mayOpenFile(reader, file) && !isPreviewPage(reader, file, pageNumber))
    throw refusal(403, MESSAGE_KEYS.accessDenied)
  return file
}
