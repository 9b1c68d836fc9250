import { onTestFinished, vi } from 'vitest'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { packStream } from '#foundation/compression/lzmaStream.ts'
import { textToBytes, toBase64 } from '#foundation/compression/pieces.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { root } from '#strings/root.ts'
import { unpackText } from '#tenant-server/src/codec/unpackText.ts'
import { PASSWORD } from '#tenant-server/src/testServer.ts'

/**
 * A page on the real server, signed in or a guest's. A page has one connection and one user, so a test that calls this
 * loads it, and what it tries, anew: `vi.resetModules()`, then `import()`.
 */
export async function openSessionPage(login?: string) {
  Object.assign(lang, root)
  localStorage.clear()
  const page = await openTestPage('#!/drive', { developmentControls: true, leaveTime: 20 })
  if (login) await page.client.post('login/submit', { userId: login, password: PASSWORD })
  await Promise.all([login && UserStore.initialize(), TenantStore.initialize()])
  // Tests have no worker that packs.
  vi.spyOn(Compression, 'prepare').mockReturnValue()
  vi.spyOn(Compression, 'compress').mockImplementation(async (text) => [toBase64(packStream(textToBytes(text)))])
  vi.spyOn(Compression, 'uncompress').mockImplementation(async (pieces) => unpackText(pieces as string[]))
  vi.spyOn(console, 'warn').mockReturnValue()
  // The page would look for its server for ever.
  onTestFinished(() => void Object.assign(ConnectionManager, { openConnection: () => new Promise(() => {}) }))
  return { ...page, dropBus: () => fetch(`${page.server.url}/__dev/drop-bus`, { method: 'POST' }) }
}
