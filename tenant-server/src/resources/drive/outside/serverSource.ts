/*
 * Reaches a drive or community on another server over its REST routes and gives it the shape of an
 * OutsideSource. Its methods all go through ask, which sends the held cookie, signs in with
 * signInAt when there is none or it is refused, and then sends the request again. Rows are checked
 * against the zod shapes and turned by toItem into items with rights of our own, while files are
 * handed on as they come. The access object is shared state: ask writes each new cookie into it
 * and reports it through onSignedIn.
 */
import { z } from 'zod'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import security from '#strings/en-US/security.json'
import { REST_ROOT } from '../../../../contract/paths.ts'
import { page } from '../../../http/envelope.ts'
import { refusal } from '../../../http/refusal.ts'
import type { Call } from '../../../http/resource.ts'
import type { OutsideRequest } from '../../../outside/fetchOutside.ts'
import { exportedKinds } from './exportedKinds.ts'
import { fileAddress, LIMITS, type OutsideSource, readAnswer, SHOWN_FILE, type UserCall } from './OutsideSource.ts'

/** How this server gets into another one. */
export interface ServerAccess {
  /**
   * REST_ROOT and the path are appended to this as it stands, with nothing put between.
   */
  url: string
  /** The body of a sign-in there. */
  credentials: object
  /**
   * Missing before the first sign-in. The object is changed in place when a new cookie comes.
   */
  cookie?: string
  /**
   * Runs after each sign-in that ask makes, so that the owner can keep the cookie for a source
   * built later.
   */
  onSignedIn: (cookie: string) => void
}

const namedRecord = z.object({ id: z.string(), name: z.string().optional() })

/** All that is taken from another server's rows. Its rights and the ids of its pictures mean nothing here. */
const row = z.object({
  categoryObjectId: z.string().max(100),
  objectId: z.string().max(100),
  objectType: z.string().max(100),
  name: z.string().min(1).max(255),
  description: z.string().max(20_000).optional(),
  tags: z.string().max(2000).optional(),
  url: z.string().max(4000).optional(),
  lastUpdatedOn: z.number().optional(),
  hasChildren: z.boolean().optional(),
  itemCount: z.number().optional(),
  protectedObject: z.boolean().optional(),
  subject: namedRecord.nullish(),
  language: namedRecord.nullish(),
  gradeLevels: z.array(namedRecord).optional(),
  drivePath: z.array(namedRecord.extend({ objectType: z.string() })).optional(),
})

/**
 * Lets a value of whatever shape through, so readers of these fields can't count on a checked
 * form.
 */
const content = z.unknown().optional()

/** With what the previews of all kinds show of an object. */
const detailedRow = row.extend({
  cards: content,
  notes: content,
  instructions: content,
  resources: content,
  criteriaList: content,
  advanced: content,
  badgeImageData: content,
  activityType: content,
  theme: content,
  metadata: content,
  backgroundResourceId: content,
  activityCount: content,
  convertedPages: content,
})

/**
 * The method matters to ask as well: for a request that names one, a 403 is a final answer and not
 * a reason to sign in again.
 */
const JSON_BODY = { method: 'POST', headers: { 'Content-Type': 'application/json' } }

/** Signs in at another server, and gives the cookie and what a device keeps for the next time. */
export async function signInAt({ fetchOutside }: Call, url: string, credentials: object) {
  const answer = await fetchOutside(`${url}${REST_ROOT}/login/submit`, {
    ...LIMITS.answer,
    ...JSON_BODY,
    body: JSON.stringify(credentials),
  })
  if (answer.status === 401 || answer.status === 403) {
    // Only our own words: what was sent may stand in the answer.
    const told = (await answer.bytes()).toString()
    // The key is looked for together with its quotes, so one that is merely part of a longer key
    // doesn't match. Without a known key the cause is just the status, such as "status 401".
    const reason = Object.entries(security.errorCodes).find(([key]) => told.includes(`"${key}"`))?.[1]
    const cause = reason ?? `status ${answer.status}`
    throw Object.assign(refusal(400, DRIVE_CONSTANTS.ERROR_TYPES.INVALID_CREDENTIAL), { cause })
  }
  const { data } = await readAnswer(answer, z.object({ data: z.object({ deviceAccessToken: z.string().optional() }) }))
  // Keeps the name and value of each cookie and drops its attributes: "a=1; Path=/" and "b=2;
  // Secure" become "a=1; b=2", ready to be sent as one Cookie header.
  return { ...data, cookie: (answer.headers['set-cookie'] ?? []).map((cookie) => cookie.split(';')[0]).join('; ') }
}

/** The user's own drive on another Orvanta server, or that server's community. `topId` is our name for its top folder. */
export function serverSource(call: UserCall, sourceType: string, topId: string, access: ServerAccess): OutsideSource {
  // The same place has another name on its own server: what is USER_REPO here is asked for there
  // as USER_DRIVE.
  const there = sourceType === SOURCE_TYPES.USER_REPO ? SOURCE_TYPES.USER_DRIVE : SOURCE_TYPES.USER_COMMUNITY
  const ask = async (path: string, request: OutsideRequest) => {
    const send = (Cookie: string) =>
      call.fetchOutside(access.url + REST_ROOT + path, { ...request, headers: { ...request.headers, Cookie } })
    // Tries the held cookie first. The answer after a new sign-in is returned whatever its status,
    // so a server that keeps refusing can't cause a loop.
    const first = access.cookie ? await send(access.cookie) : undefined
    // Files are asked for without a sign-in too, so an ended one is a 403 there.
    if (first && first.status !== 401 && (first.status !== 403 || request.method)) return first
    await first?.bytes()
    // Written back into the shared object, so the next call of the same source starts with this
    // cookie instead of signing in once more.
    access.cookie = (await signInAt(call, access.url, access.credentials)).cookie
    access.onSignedIn(access.cookie)
    return send(access.cookie)
  }
  const post = (path: string, body: object) => ask(path, { ...LIMITS.answer, ...JSON_BODY, body: JSON.stringify(body) })
  // Files get an address on this server, made from the source and the object id, while other items
  // keep their own url if toWebAddress accepts it.
  const toItem = ({ categoryObjectId: id, url, ...item }: z.infer<typeof row>) => {
    const { objectType, objectId, name } = item
    const isFile = isOfKind(
      objectType,
      'IMAGE',
      'AUDIO',
      'VIDEO',
      'DOCUMENT',
      'EXCEL',
      'FLIPCHART',
      'SMART_NOTEBOOK',
      'UNKNOWN',
    )
    const address = isFile
      ? fileAddress(call, { sourceType, repoId: topId, id: objectId, name })
      : url && toWebAddress(url)
    // A protected object gets no export path, so it can be copied only if it has an address. The
    // thumbnail below extends the address of an image, which always comes from fileAddress because
    // IMAGE is among the file kinds.
    const kind = item.protectedObject ? undefined : exportedKinds()[objectType]
    return {
      ...item,
      exportPath: kind?.path && kind.path + encodeURIComponent(objectId),
      id,
      external: true as const,
      url: address,
      fileId: isFile ? objectId : undefined,
      thumbnailPath: isOfKind(objectType, 'IMAGE') ? `${address}&thumbnail=true` : undefined,
      rights: { read: true, copy: Boolean(address || kind?.path), edit: false, share: false, move: false },
    }
  }
  const details = async (id: string) => {
    const shape = z.object({ data: z.object({ driveEntry: detailedRow }) })
    const answer = await post('/drive/item/details', { categoryObjectId: id, sourceType: there })
    return toItem((await readAnswer(answer, shape)).data.driveEntry)
  }
  // looseObject keeps fields it doesn't name, so the questions come through whole, whereas rows
  // lose whatever their shape doesn't list.
  const listQuestions = async (sourceType: string, sourceId: string) => {
    const answer = await post('/activity/findBySource', { sourceType, sourceId })
    return (await readAnswer(answer, z.object({ data: z.array(z.looseObject({})) }))).data
  }
  return {
    async list({ serverRepoId: _, userRepoId: __, ...asked }) {
      // topId is a name of ours, so it is taken out before the request goes over. Other ids came
      // from that server and go back unchanged.
      const categoryObjectId = asked.categoryObjectId === topId ? '' : asked.categoryObjectId
      const shape = z.object({ data: z.array(row), totalElements: z.number() })
      const asking = post('/drive/list', { ...asked, categoryObjectId, sourceType: there })
      const { data, totalElements } = await asking
        .then((answer) => readAnswer(answer, shape))
        .catch((error: Error) => {
          // The refusal of a failed sign-in says only that the credentials are invalid; its cause
          // holds the reason that was found, so that is logged where there is one.
          call.log.addSignInFailure(access.url, error.cause ?? error)
          throw error
        })
      return page(data.map(toItem), asked, totalElements)
    },
    details,
    async preview(id) {
      const item = await details(id)
      if (!isOfKind(item.objectType, 'ASSESSMENT', 'ACTIVITYBANK')) return item
      // Whatever goes wrong with its questions, the item opens, and can be added.
      const activities = await listQuestions(item.objectType, item.objectId).catch(() => undefined)
      // Failed questions leave the sections undefined, while an empty list still gives one section
      // without activities.
      return { ...item, assessmentSections: activities && [{ activities }] }
    },
    export: (path) => ask(path, LIMITS.file),
    show: (path) => ask(path, SHOWN_FILE),
    download(resourceId, isThumbnail) {
      const query = new URLSearchParams({ resourceId, ...(isThumbnail && { resourceFileType: 'THUMBNAIL' }) })
      return ask(`/resource/downloadResourceFile?${query}`, SHOWN_FILE)
    },
  }
}
