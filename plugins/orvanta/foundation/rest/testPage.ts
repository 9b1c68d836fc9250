import { vi } from 'vitest'
import type { ServerOptions } from '#tenant-server/src/server.ts'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { PageFetchClient } from './FetchClient.ts'

export const outsideShell = { getDesktopTenant: () => '', isDesktopApp: () => false }

/** A signed-out page of the web application on the real server. It never leaves; `go` tells where it was sent. */
export async function openTestPage(route = '#!/drive', options: ServerOptions = {}) {
  // All pages of a file share what a page remembers by ids, so each gets a school that is filled anew, not a copy.
  const server = await startTestServer({ bytes: undefined, ...options })
  const { happyDOM } = window as unknown as { happyDOM: { setURL(url: string): void } }
  happyDOM.setURL(`${server.url}/orvanta/${route}`)
  const client = new PageFetchClient(outsideShell)
  await client.post('login/logout')
  return {
    server,
    client,
    go: vi.spyOn(location, 'assign').mockReturnValue(),
    signIn: (userId = 'teacher') => client.post('login/submit', { userId, password: PASSWORD }),
  }
}
