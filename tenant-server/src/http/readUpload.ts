import { AsyncResource } from 'node:async_hooks'
import type { IncomingMessage } from 'node:http'
import { Busboy, type BusboyFileStream } from '@fastify/busboy'
import { LARGEST_UPLOAD, MESSAGE_KEYS } from '../../contract/paths.ts'
import type { FileStore, ReceivedFile } from '../resources/files/FileStore.ts'
import { cleanName } from './cleanName.ts'
import type { HeldBody } from './HeldBody.ts'
import { refusal } from './refusal.ts'
import { inTurns } from './takeInTurns.ts'

/** What a row says of the form that it takes, whose field "file" holds one file. */
export interface UploadRule {
  /** In bytes; 100 MB by default, and for learners at most. */
  limit?: number
  /** The media types that the content may have, such as `/^image\//`; any by default. */
  types?: RegExp
  /** A further file field that senders may fill, and nobody reads. */
  unread?: string
}

const FORM = { fields: 32, fieldSize: 32 * 1024, parts: 40 }
const LONGEST_NAME = 255
/** Bytes of a file that are on their way to the disk. */
const ON_THE_WAY = 128 * 1024

const tooLarge = () => refusal(400, MESSAGE_KEYS.fileTooLarge).at('file')
const invalid = () => refusal(400, 'error.invalid.request').at('file')

/** Streams a form's file to disk and gives it with the form's other fields. A refused or broken form leaves nothing. */
export async function readUpload(
  request: IncomingMessage,
  files: FileStore,
  rule: UploadRule,
  held: Pick<HeldBody, 'grow' | 'kind'>,
) {
  const { limit = LARGEST_UPLOAD } = rule
  if (Number(request.headers['content-length']) > limit + FORM.parts * FORM.fieldSize) throw tooLarge()
  const form = openForm(request, limit)
  // A class waits for its teacher.
  const pieces = held.kind === 'staff' ? request : request.pipe(inTurns())
  held.grow(ON_THE_WAY)
  // What comes later than its head would count as the school's own.
  const receive = AsyncResource.bind((...file: Parameters<FileStore['receive']>) => files.receive(...file))
  const fields = new Map<string, string>()
  let stream: BusboyFileStream | undefined
  let receiving: Promise<ReceivedFile> | undefined
  try {
    await new Promise((resolve, reject) => {
      form.on('field', (name, value, _, isCut) => {
        if (isCut) return reject(invalid())
        held.grow(value.length)
        fields.set(name, value)
      })
      form.on('file', (field, content, name) => {
        if (field === rule.unread) return void content.on('error', () => reject(invalid())).resume()
        if (field !== 'file' || stream) return reject(invalid())
        stream = content.on('limit', () => reject(tooLarge()))
        receiving = receive(content, readName(name).slice(-LONGEST_NAME))
        let breakOff: unknown
        content.on('error', (error) => (breakOff = error))
        // A full disk is the server's fault, and no broken form.
        receiving.catch((error) => reject(error === breakOff ? invalid() : error))
      })
      form.on('error', () => reject(invalid())).on('finish', resolve)
      request.on('close', () => request.readableEnded || reject(invalid()))
      pieces.pipe(form)
    })
    if (!receiving) throw invalid()
    const file = await receiving
    if (rule.types?.test(file.type) === false)
      throw refusal(400, file.size > 0 ? MESSAGE_KEYS.fileOfWrongType : 'error.file.empty').at('file')
    return { file, fields: Object.fromEntries(fields) }
  } catch (error) {
    // The rest still has to arrive, so that the connection is free for the answer.
    pieces.unpipe(form)
    request.unpipe().resume()
    stream?.destroy()
    const left = await receiving?.catch(() => undefined)
    if (left) await files.discard(left)
    throw error
  }
}

/** Browsers write the quotation marks of a file's name in this way. */
const readName = (name = '') => cleanName(name.replaceAll('%22', '"'))

function openForm({ headers }: IncomingMessage, fileSize: number) {
  const type = headers['content-type'] ?? ''
  try {
    return new Busboy({ headers: { 'content-type': type }, limits: { ...FORM, fileSize } })
  } catch {
    throw invalid()
  }
}
