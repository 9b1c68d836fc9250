/*
 * Offers the routes for connecting to outside sources, ending a connection, passing on outside
 * files and keeping finds from the web. A cloud drive is connected in two steps, connect and then
 * finishConnecting, which are tied together by a state; another server is connected in one step
 * with a password. Files from outside reach the browser through toFileAnswer, which decides the
 * content type that they may have on this origin. Pictures from the web are received into the
 * school's own file store instead.
 */
import { Readable } from 'node:stream'
import { z } from 'zod'
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { spendOnFiles } from '../../../http/DailyAllowance.ts'
import { FileAnswer } from '../../../http/FileAnswer.ts'
import { id, line } from '../../../http/fields.ts'
import { pageQuery } from '../../../http/paging.ts'
import { refusal } from '../../../http/refusal.ts'
import { resource } from '../../../http/resource.ts'
import { OUTSIDE_REFUSALS, type OutsideAnswer } from '../../../outside/fetchOutside.ts'
import { addEntry } from '../core/addEntry.ts'
import { addFileEntry } from '../core/addFileEntry.ts'
import { webAddress } from '../fields.ts'
import { toRow } from '../listEntries.ts'
import { authorizeAddress, connectCloud } from './cloudAccess.ts'
import { removeConnection, saveConnection } from './connections.ts'
import { receive } from './copyFromOutside.ts'
import { LIMITS } from './OutsideSource.ts'
import { searchWeb } from './searchWeb.ts'
import { signInAt } from './serverSource.ts'
import { findOutsideSource, REPOSITORY_ID, type Repository, requireCloudDrive } from './sources.ts'

/**
 * Long enough for codes, states and wrapped ids; an empty one is refused.
 */
const token = z.string().min(1).max(4000)
const SIGN_INS_PER_USER = 10
/** A file, a page of a document, the number of its pages, and a game by its id. */
const SHOWN_PATHS =
  /^(?:resource\/(?:downloadResourceFile|downloadResourcePage|pages)|learningActivity\/(?!export$)[\w-]+)$/

/** Connecting to what lies outside the school, and what only those sources need. */
export const outsideDrives = resource({
  'POST /drive/connect': {
    access: 'staff',
    body: { sourceType: line },
    answer: (call) => ({ url: authorizeAddress(call, requireCloudDrive(call, call.body.sourceType)) }),
  },
  /** Where a provider sends its window back to. The page that has opened it reads the code from this address. */
  'GET /drive/connected': {
    access: 'public',
    answer: () =>
      new FileAnswer('text/plain', Buffer.from(' '), {
        headers: { 'Content-Disposition': 'inline', 'Content-Security-Policy': "default-src 'none'" },
      }),
  },
  'POST /drive/finishConnecting': {
    access: 'staff',
    body: { sourceType: line, code: token, state: token },
    answer: (call) => connectCloud(call, requireCloudDrive(call, call.body.sourceType), call.body),
  },
  /** The password is changed for a device's token there, and forgotten. */
  'POST /drive/connectRepository': {
    access: 'staff',
    body: {
      userName: line,
      password: line,
      serverUrl: line.transform((url) => (url.includes('//') ? url : `https://${url.trim()}`)).pipe(webAddress),
    },
    answer: async (call) => {
      const { settings, tries, user, now, body } = call
      if (!settings.driveSources.userRepositories) throw refusal(403, MESSAGE_KEYS.accessDenied)
      // The try is counted before the password is sent, and by the user here, so changing the
      // server or the name there doesn't start a new count.
      if (!tries.begin(`repository of ${user.id}`, SIGN_INS_PER_USER, now)) throw refusal(403, 'error.too.many.tries')
      // Only the origin is kept, so a path typed behind the host is dropped.
      const url = new URL(body.serverUrl).origin
      // The password is deliberately not part of this object, because it is spread into the stored
      // credentials below.
      const device = { userId: body.userName, deviceId: `drive of ${user.id}` }
      // A failed sign-in throws here, so nothing is saved and an earlier connection stays as it
      // was.
      const { cookie, deviceAccessToken } = await signInAt(call, url, { ...device, password: body.password })
      saveConnection(call, SOURCE_TYPES.USER_REPO, {
        url,
        cookie,
        credentials: { ...device, deviceAccessToken },
      } satisfies Repository)
      return REPOSITORY_ID
    },
  },
  'POST /drive/disconnect': {
    access: 'staff',
    body: { sourceType: line },
    // Deletes by user and source type; without a connection this does nothing and is no error.
    answer: (call) => removeConnection(call, call.body.sourceType),
  },
  'GET /drive/outsideFile': {
    access: 'staff',
    query: {
      sourceType: line,
      repoId: line.optional(),
      id: token,
      name: line.optional(),
      thumbnail: z.boolean().optional(),
    },
    answer: async (call) => {
      const { sourceType, repoId, id, name, thumbnail } = call.query
      // If no source is found, the chain gives undefined, which toFileAnswer refuses like a failed
      // download.
      return toFileAnswer(await findOutsideSource(call, sourceType, repoId)?.download(id, thumbnail), name)
    },
  },
  /** What previews load from another school, by the address that it has there. */
  'GET /resource/outsideFile/:repoId/fundara/:path': {
    access: 'staff',
    takesRest: true,
    query: {
      resourceId: id.optional(),
      resourceFileType: line.optional(),
      pageNumber: z.number().optional(),
      thumbnail: z.boolean().optional(),
    },
    answer: async (call) => {
      const { repoId, path } = call.params
      // Checked before a source is even looked up. A game's id may hold only word characters and
      // hyphens, so dots, slashes and percent signs can't lead to another route, and the word
      // export is ruled out by itself.
      if (!SHOWN_PATHS.test(path)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const sourceType = repoId === REPOSITORY_ID ? SOURCE_TYPES.USER_REPO : SOURCE_TYPES.TENANT_COMMUNITY
      // The round trip through JSON drops the fields that weren't given. URLSearchParams would
      // otherwise write them out as the text "undefined".
      const query = new URLSearchParams(JSON.parse(JSON.stringify(call.query)))
      // Not every source can show things; one without show ends in the same refusal as an empty
      // answer.
      return toFileAnswer(await findOutsideSource(call, sourceType, repoId)?.show?.(`/${path}?${query}`))
    },
  },
  'POST /content/search': {
    access: 'signed-in',
    body: {
      pageNumber: pageQuery.pageNumber,
      contentType: z.enum(['image', 'video', 'web']),
      keywords: line.default(''),
    },
    answer: (call) => searchWeb(call, call.body.contentType, call.body.keywords, call.body.pageNumber),
  },
  /** Keeps a result of the web search: a picture as a file, all else as a link. */
  'POST /drive/addFromWeb': {
    access: 'signed-in',
    body: {
      componentType: line,
      name: z.string().trim().min(1).max(4000),
      url: webAddress,
      categoryId: line.optional(),
    },
    answer: async (call) => {
      const { componentType, url, categoryId: folderId } = call.body
      // Long names are accepted and cut to 255 characters instead of being refused.
      const name = call.body.name.slice(0, 255)
      // For a link nothing is fetched, so no file is received and no allowance spent.
      if (componentType !== 'IMAGE')
        return toRow(call, addEntry(call, { objectType: 'URL', name, folderId, properties: { url } }))
      const file = await receive(call, await call.fetchOutside(url, LIMITS.answer), name)
      try {
        spendOnFiles(call, file.size)
        const types = ResourceConstants.COMPONENT_TYPES.IMAGE
        // The type comes from the received file, not from the address. The first kind whose
        // pattern fits wins, and a picture that fits none is kept as IMAGE.
        const objectType = types.find((type) => ResourceConstants.toUploadableRegex(type).test(file.type)) ?? 'IMAGE'
        if (!file.type.startsWith('image/')) throw refusal(400, MESSAGE_KEYS.fileOfWrongType)
        // Keeping the file and adding its entry happen in one db.together, after the checks that
        // may refuse the file.
        return toRow(
          call,
          call.db.together(() => addFileEntry(call, call.files.keep(file), { name, objectType, folderId })),
        )
      } finally {
        await call.files.discard(file)
      }
    },
  },
})

function toFileAnswer(file: OutsideAnswer | undefined, name?: string): FileAnswer {
  // An undefined file has no status either, so this one test covers a missing source, a missing
  // file and a failed request.
  if (file?.status !== 200) throw refusal(400, OUTSIDE_REFUSALS.unreachable)
  // Another server must not get a page, a script or a style onto our origin.
  const type = /^(?:(?:image|audio|video)\/[\w.+-]+|application\/json)/.exec(file.headers['content-type'] ?? '')?.[0]
  // Only the matched start of the header is used: "application/json; charset=utf-8" becomes
  // application/json, while text/html matches nothing and goes out as plain bytes.
  return new FileAnswer(type ?? 'application/octet-stream', Readable.from(file.pieces), { name })
}
