/*
 * Plays Google's part on one local server: the consent page, the token exchange, and paged lists
 * of courses and students. The request handler and the test share one state object, so a change to
 * `courses` or `failure` counts from the next request on. The test also gets the options that
 * point a test server here, and `close`.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import type { SignInProvider } from '../signInProviders/SignInProvider.ts'

const PAGE_SIZE = 2

/** Answers like Google Classroom, for tests. Its `courses` can be changed, and `failure` makes matching paths fail. */
export async function startStandInClassroom() {
  const state = {
    courses: [
      { id: '101', name: 'Biology', students: ['Amara Novak', 'Ivo Berg', 'Zoe Quinn'] },
      { id: '102', name: 'Drama', students: ['Ivo Berg'] },
    ],
    failure: undefined as { path: RegExp; status: number; message?: string } | undefined,
  }
  const server = createServer(async (request, response) => {
    // `origin` is declared further down, but no request can arrive before the server listens, and
    // it is set by the time anyone knows the port.
    const { pathname, searchParams: query } = new URL(request.url ?? '', origin)
    const form = new URLSearchParams(await text(request))
    const send = (status: number, answer: object, headers = {}) =>
      response.writeHead(status, headers).end(JSON.stringify(answer))
    // Consent is given at once, and `state` goes back unchanged.
    if (pathname.endsWith('/auth')) {
      return send(
        302,
        {},
        {
          Location: `${query.get('redirect_uri')}?${new URLSearchParams({ code: 'given', state: query.get('state') ?? '' })}`,
        },
      )
    }
    if (pathname === '/token') {
      const isGood = form.get('client_secret') === 'school-secret' && form.get('code') === 'given'
      return isGood ? send(200, { access_token: 'classroom-token' }) : send(400, { error: 'invalid_grant' })
    }
    // Comes before the set failure, so a request without the right token gets 401 in any case.
    if (request.headers.authorization !== 'Bearer classroom-token') return send(401, {})
    if (state.failure?.path.test(pathname))
      return send(state.failure.status, { error: { message: state.failure.message } })
    const course = state.courses.find(({ id }) => pathname === `/v1/courses/${id}/students`)
    // A path that isn't the student list of a known course gets the list of courses.
    const list: object[] = course ? course.students.map(toStudent) : state.courses.map(({ id, name }) => ({ id, name }))
    // The page token is the offset where a page begins. Of three students the first page ends at 2
    // and hands out '2'; the second takes 2 to 4, holds one, and has no token, as 4 < 3 is false.
    const end = Number(query.get('pageToken') ?? 0) + PAGE_SIZE
    const nextPageToken = end < list.length ? String(end) : undefined
    // An empty list is answered with no list field at all, and JSON leaves out an undefined token.
    send(200, list.length ? { [course ? 'students' : 'courses']: list.slice(end - PAGE_SIZE, end), nextPageToken } : {})
  })
  // Port 0 lets the system pick a free port, so the address can only be read after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const origin: string = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const provider: SignInProvider = {
    provider: 'Google',
    clientKey: 'school',
    clientSecret: 'school-secret',
    tokenUrl: `${origin}/token`,
    profileUrl: `${origin}/profile`,
    classroomOrigin: origin,
  }
  // Extends the state object itself; a copy would cut the handler off from later changes.
  return Object.assign(state, {
    options: { signInProviders: [provider], privateHosts: ['127.0.0.1'] },
    // Connections kept alive would otherwise hold up the closing.
    close: () => new Promise<void>((resolve) => server.close(() => resolve()).closeAllConnections()),
  })
}

function toStudent(fullName: string) {
  const [givenName, familyName] = fullName.split(' ')
  // The id comes from the first name alone, which makes Ivo the same person in both courses. Two
  // students with one first name would be one person as well.
  return { userId: `google-${givenName}`, profile: { name: { givenName, familyName, fullName } } }
}
