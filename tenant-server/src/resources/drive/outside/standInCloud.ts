/*
 * Runs a small HTTP server on the local machine that plays sign-in, token renewal, listing,
 * search, download and upload. Its handler tries the paths from top to bottom and the first that
 * fits answers: sign-in, token, picture and web search come before the check of the bearer token,
 * the drive paths after it. What is left goes to answerOf, which picks from FILES. The token, the
 * revoked flag, the created files and the beforeToken hook are shared by the handler and the
 * returned methods, so each started server has its own state.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import type { DriveSources } from './DriveSources.ts'

const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><circle cx="2" cy="1.5" r="1"/></svg>'
/**
 * The lesson plan lies in a folder that isn't listed here, so it turns up in a search but not when
 * the top or Maths is opened.
 */
const FILES = [
  { id: 'id:moon', name: 'Moon.svg', parent: '' },
  { id: 'id:maths', name: 'Maths', parent: '', isFolder: true },
  { id: 'id:table', name: "Pupil's table.pdf", parent: 'id:maths' },
  { id: 'id:plan', name: 'Lesson plan', parent: 'id:elsewhere', mimeType: 'application/vnd.google-apps.document' },
]

type File = (typeof FILES)[number]

/** Answers like the three cloud drives and a search server, for tests. Its lists come one file a page. */
export async function startStandInCloud() {
  // Kept as one current token: a request with any other bearer gets a 401.
  let [token, isRevoked] = ['first', false]
  const created: object[] = []
  let beforeToken = async () => {}
  // The handler uses origin, which is set further down; that works because requests come only once
  // the server listens.
  const server = createServer(async (request, response) => {
    const { pathname, searchParams: query } = new URL(request.url ?? '', origin)
    const body = await text(request)
    const send = (status: number, answer: unknown, headers = {}) =>
      response.writeHead(status, headers).end(typeof answer === 'string' ? answer : JSON.stringify(answer))
    // Signing in anew lifts an earlier revoke(). The state is handed back unchanged, as OAuth
    // asks.
    if (/auth(orize)?$/.test(pathname)) {
      isRevoked = false
      return send(302, '', { Location: `${query.get('redirect_uri')}?code=given&state=${query.get('state')}` })
    }
    if (pathname.endsWith('/token')) {
      // Holds the token answer back until the test's own step is done, so a test can let something
      // happen in the middle of a renewal.
      await beforeToken()
      const form = new URLSearchParams(body)
      const isGood =
        form.get('client_secret') === 'school-secret' &&
        (form.get('code') === 'given' || form.get('refresh_token') === 'again')
      return isGood && !isRevoked
        ? send(200, { access_token: token, refresh_token: 'again' })
        : send(400, { error: 'invalid_grant' })
    }
    if (pathname === '/moon.svg') return send(200, PICTURE, { 'Content-Type': 'image/svg+xml' })
    if (pathname === '/search') {
      const words = (query.get('q') ?? '').split(' ')
      // Each word gives one result named after it, and the last entry has addresses that aren't
      // web addresses, to show what the reader does with such. Pages after the first are empty,
      // which ends the paging.
      const results = [
        ...words.map((title) => ({ title, url: `${origin}/page`, img_src: `${origin}/${title}.svg` })),
        { url: 'javascript:1', img_src: 'data:,' },
      ]
      return send(200, { results: query.get('pageno') === '1' ? results : [] })
    }
    if (isRevoked || request.headers.authorization !== `Bearer ${token}`) return send(401, {})
    if (pathname === '/v1/userinfo')
      return send(200, { sub: 'maya-at-google', email: 'maya@example.org', given_name: 'Maya' })
    if (pathname === '/drive/v3/files' && request.method === 'POST') {
      const file = JSON.parse(body)
      const hasFolder = ['root', 'id:maths'].includes(file.parents[0])
      // push returns the new length, so the first file made is "id:1" and the second "id:2". A
      // parent other than the two known folders gets a 404.
      return hasFolder ? send(200, { id: `id:${created.push(file)}` }) : send(404, {})
    }
    if (pathname === '/drive/v3/files/root') return send(200, { id: 'root', name: 'My Drive', mimeType: 'folder' })
    if (decodeURIComponent(pathname).endsWith('/id:plan/export')) return send(200, '%PDF-1.7 plan')
    // Must come before the next test, which would redirect this download to the picture as well.
    // The plan is to be had through its export path alone.
    if (query.get('alt') === 'media' && decodeURIComponent(pathname).endsWith('/id:plan')) return send(403, {})
    if (query.get('alt') === 'media' || /\/(content|download)$/.test(pathname))
      return send(302, '', { Location: '/moon.svg' })
    send(200, answerOf(decodeURIComponent(pathname), query, JSON.parse(body || '{}')))
  })
  // Port 0 lets the system pick a free one, so several servers can run side by side; the real port
  // is read afterwards.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const origin: string = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const providers = ['GOOGLE_DRIVE', 'DROP_BOX', 'SKY_DRIVE'] as const
  return {
    sources: {
      cloudDrives: providers.map((provider) => ({
        provider,
        origin,
        clientKey: 'school',
        clientSecret: 'school-secret',
      })),
      searchUrl: origin,
    } satisfies DriveSources,
    /** The files that were made at Google. */
    created,
    expireToken(meanwhile = async () => {}) {
      // "first" becomes "first+", so bearers handed out before get a 401 until they are renewed
      // with the refresh token, which stays good.
      token += '+'
      beforeToken = meanwhile
    },
    revoke() {
      isRevoked = true
    },
    // Connections that clients keep alive would hold up the end of close(), so they are cut.
    close: () => new Promise<void>((resolve) => server.close(() => resolve()).closeAllConnections()),
  }
}

function answerOf(
  path: string,
  query: URLSearchParams,
  body: { path?: string; query?: string; cursor?: string },
): object {
  // Every provider's fields at once: each reader takes its own.
  const toWire = ({ id, name, isFolder, mimeType = 'application/octet-stream' }: File) => ({
    id,
    name,
    mimeType: isFolder ? 'application/vnd.google-apps.folder' : mimeType,
    '.tag': isFolder ? 'folder' : 'file',
    folder: isFolder ? {} : undefined,
  })
  // A single file is asked for by the end of the path or, for get_metadata, by the path in the
  // body.
  const one = FILES.find(({ id }) => path.endsWith(`/${id}`) || (path.endsWith('get_metadata') && body.path === id))
  if (one) return toWire(one)
  const q = query.get('q') ?? ''
  // The words come from the body, from a "contains" query or from the path, and each has its own
  // way to write a quote: both Pupil\'s and Pupil''s become Pupil's, as in the file's name.
  const words =
    body.query ??
    /contains '(.*)' and/.exec(q)?.[1]?.replace("\\'", "'") ??
    /q='(.*)'/.exec(path)?.[1]?.replace("''", "'")
  const parent = body.path ?? /id:\w+/.exec(q + path)?.[0] ?? ''
  const listed = FILES.filter((file) => (words ? file.name.includes(words) : file.parent === parent))
  // The top folder holds two files: its first page gives Moon.svg and the cursor "more", and the
  // second leaves that file out and gives Maths without a cursor.
  const [first, ...rest] = body.cursor || query.has('pageToken') ? listed.slice(1) : listed
  const files = first ? [toWire(first)] : []
  const cursor = rest.length > 0 ? 'more' : undefined
  const next = cursor && `https://graph.microsoft.com${path}?pageToken=more`
  // Search hits are wrapped in metadata twice, whereas the entries of a folder stand bare.
  const dropbox = words ? { matches: files.map((metadata) => ({ metadata: { metadata } })) } : { entries: files }
  return { files, nextPageToken: cursor, ...dropbox, has_more: !!cursor, cursor, value: files, '@odata.nextLink': next }
}
