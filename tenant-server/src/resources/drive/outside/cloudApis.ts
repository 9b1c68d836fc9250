/*
 * Speaks to the cloud drive services over HTTP and gives their folders, searches and files one
 * common shape. The function that sends requests comes in as a parameter, so nothing here holds a
 * token or any state between calls. Answers to list and find pass through readAnswer with a schema
 * whose transform already yields a CloudFile, while download hands back the raw answer. A cursor
 * that list returns belongs to the next call with the same words, and its absence means that
 * nothing is left to read. CLOUD_APIS chooses the implementation by the provider's code.
 */
import { z } from 'zod'
import type { OutsideAnswer, OutsideRequest } from '../../../outside/fetchOutside.ts'
import type { CloudDrive } from './DriveSources.ts'
import { readAnswer } from './OutsideSource.ts'

export interface CloudFile {
  id: string
  name: string
  isFolder: boolean
  changedAt?: string | null
}

/** Sends a request in the user's name. */
export type AskCloud = (address: string, request?: OutsideRequest) => Promise<OutsideAnswer>

/** How one provider's drive is spoken to. The empty id is its top folder. */
export interface CloudApi {
  name: string
  authorizeUrl: string
  authorizeQuery: Record<string, string>
  tokenUrl: string
  /** The files in a folder, or with `words` those that a search finds, from a cursor on. */
  list(
    ask: AskCloud,
    where: { id: string; words: string; cursor?: string },
  ): Promise<{ files: CloudFile[]; cursor?: string }>
  find(ask: AskCloud, id: string): Promise<CloudFile>
  download(ask: AskCloud, id: string): Promise<OutsideAnswer>
}

const named = z.object({ id: z.string(), name: z.string() })

export const GOOGLE_FILES = 'https://www.googleapis.com/drive/v3/files'
const GOOGLE_FIELDS = 'id,name,mimeType,modifiedTime'
/** What is written at Google has no file, but comes as a PDF. */
const WRITTEN_AT_GOOGLE = /^application\/vnd\.google-apps\.(document|presentation|spreadsheet|drawing)$/
/**
 * The name is changed here, so that list and find agree with what download will send: a Google
 * document called "Lesson plan" becomes "Lesson plan.pdf", and a type derived from the name is
 * then that of a PDF.
 */
const googleFile = named
  .extend({ mimeType: z.string(), modifiedTime: z.string().optional() })
  .transform(({ id, name, mimeType, modifiedTime }) => ({
    id,
    name: WRITTEN_AT_GOOGLE.test(mimeType) ? `${name}.pdf` : name,
    isFolder: mimeType === 'application/vnd.google-apps.folder',
    changedAt: modifiedTime,
  }))

const google: CloudApi = {
  name: 'Google Drive',
  authorizeUrl: 'https://accounts.google.com/o/oauth2/v2/auth',
  authorizeQuery: {
    scope: 'https://www.googleapis.com/auth/drive.readonly',
    access_type: 'offline',
    prompt: 'consent',
  },
  tokenUrl: 'https://oauth2.googleapis.com/token',
  async list(ask, { id, words, cursor }) {
    // The text stands inside a single-quoted string of Google's query language, so backslashes and
    // quotes need a backslash: Pupil's becomes 'Pupil\'s'. Unescaped, the quote would end the
    // string early and break the query.
    const quoted = (text: string) => `'${text.replace(/[\\']/g, '\\$&')}'`
    // Search words win over the folder: with words the id isn't used at all. The empty id becomes
    // root, Google's own alias for the top folder.
    const q = `${words ? `name contains ${quoted(words)}` : `${quoted(id || 'root')} in parents`} and trashed = false`
    // The page token goes along with an unchanged q, as Google expects the same query on each
    // page. Spreading an absent cursor adds no key.
    const query = {
      q,
      pageSize: '1000',
      fields: `nextPageToken,files(${GOOGLE_FIELDS})`,
      ...(cursor && { pageToken: cursor }),
    }
    const shape = z.object({ files: z.array(googleFile), nextPageToken: z.string().optional() })
    const { files, nextPageToken } = await readAnswer(await ask(`${GOOGLE_FILES}?${new URLSearchParams(query)}`), shape)
    return { files, cursor: nextPageToken }
  },
  find: async (ask, id) =>
    readAnswer(await ask(`${GOOGLE_FILES}/${encodeURIComponent(id)}?fields=${GOOGLE_FIELDS}`), googleFile),
  async download(ask, id) {
    const address = `${GOOGLE_FILES}/${encodeURIComponent(id)}`
    // Google answers 403 when asked for the bytes of a document written there, as it has none. The
    // export as PDF is tried after a 403 for whatever reason, and its answer is then the one that
    // counts; other statuses go back as they are.
    const file = await ask(`${address}?alt=media`)
    if (file.status !== 403) return file
    await file.bytes()
    return ask(`${address}/export?mimeType=application/pdf`)
  },
}

const dropboxFile = named.extend({ '.tag': z.string(), server_modified: z.string().optional() }).transform((file) => ({
  id: file.id,
  name: file.name,
  isFolder: file['.tag'] === 'folder',
  changedAt: file.server_modified,
}))

/**
 * One shape serves both listing and searching. A folder fills entries, a search fills matches and
 * wraps each file in two layers of metadata; the list that is missing defaults to empty, so both
 * can simply be joined.
 */
const dropboxPage = z.object({
  entries: z.array(dropboxFile).default([]),
  matches: z.array(z.object({ metadata: z.object({ metadata: dropboxFile }) })).default([]),
  has_more: z.boolean(),
  cursor: z.string().optional(),
})

const callDropbox = (ask: AskCloud, operation: string, body: object) =>
  ask(`https://api.dropboxapi.com/2/files/${operation}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })

const dropbox: CloudApi = {
  name: 'Dropbox',
  authorizeUrl: 'https://www.dropbox.com/oauth2/authorize',
  authorizeQuery: { token_access_type: 'offline' },
  tokenUrl: 'https://api.dropboxapi.com/oauth2/token',
  async list(ask, { id, words, cursor }) {
    const [first, further] = words ? ['search_v2', 'search/continue_v2'] : ['list_folder', 'list_folder/continue']
    // A further request sends the cursor alone, since it already stands for the folder or the
    // search; the words then only choose the endpoint. The empty id needs no translation, as
    // Dropbox calls its top folder by the empty path.
    const body = cursor ? { cursor } : words ? { query: words } : { path: id }
    const page = await readAnswer(await callDropbox(ask, cursor ? further : first, body), dropboxPage)
    const files = [...page.entries, ...page.matches.map(({ metadata }) => metadata.metadata)]
    // Dropbox gives a cursor with the last page of a folder too. Only has_more tells whether to go
    // on, so without this check the caller would ask for one page too many.
    return { files, cursor: page.has_more ? page.cursor : undefined }
  },
  find: async (ask, id) => readAnswer(await callDropbox(ask, 'get_metadata', { path: id }), dropboxFile),
  download(ask, id) {
    // A header holds plain characters only.
    const argument = JSON.stringify({ path: id }).replace(
      /[^ -~]/g,
      (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
    )
    return ask('https://content.dropboxapi.com/2/files/download', {
      method: 'POST',
      headers: { 'Dropbox-API-Arg': argument },
    })
  },
}

const GRAPH = 'https://graph.microsoft.com/v1.0/me/drive'
const graphFile = named
  .extend({ folder: z.object({}).nullish(), lastModifiedDateTime: z.string().nullish() })
  .transform(({ id, name, folder, lastModifiedDateTime }) => ({
    id,
    name,
    isFolder: !!folder,
    changedAt: lastModifiedDateTime,
  }))

/**
 * Personal and business accounts differ only in the sign-in addresses; the files of both are read
 * through the same Graph paths. The scope offline_access is what brings a refresh token.
 */
function graph(name: string, accounts: 'consumers' | 'organizations'): CloudApi {
  const item = (id: string) => (id ? `${GRAPH}/items/${encodeURIComponent(id)}` : `${GRAPH}/root`)
  return {
    name,
    authorizeUrl: `https://login.microsoftonline.com/${accounts}/oauth2/v2.0/authorize`,
    authorizeQuery: { scope: 'Files.Read offline_access' },
    tokenUrl: `https://login.microsoftonline.com/${accounts}/oauth2/v2.0/token`,
    async list(ask, { id, words, cursor }) {
      // A quote inside an OData string is doubled, and encodeURIComponent leaves quotes alone, so
      // l's is sent as l''s.
      const first = words
        ? `${item('')}/search(q='${encodeURIComponent(words.replaceAll("'", "''"))}')`
        : `${item(id)}/children`
      // The next page's address gets the user's token: it must be the provider's.
      const next = z.string().startsWith('https://graph.microsoft.com/').optional()
      // The cursor is a whole address here, not a token, and already holds the folder or search.
      // It therefore replaces the first address instead of being added to it.
      const page = await readAnswer(
        await ask(cursor ?? first),
        z.object({ value: z.array(graphFile), '@odata.nextLink': next }),
      )
      return { files: page.value, cursor: page['@odata.nextLink'] }
    },
    find: async (ask, id) => readAnswer(await ask(item(id)), graphFile),
    download: (ask, id) => ask(`${item(id)}/content`),
  }
}

export const CLOUD_APIS: Readonly<Record<CloudDrive['provider'], CloudApi>> = {
  GOOGLE_DRIVE: google,
  DROP_BOX: dropbox,
  SKY_DRIVE: graph('OneDrive', 'consumers'),
  SKY_DRIVE_BUSINESS: graph('OneDrive for Business', 'organizations'),
}
