import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { HttpRequest, HttpResponse, PageKind } from '#host/types.ts'
import type { Shell } from '../shell.ts'

/** Requests of pages, sent by main with the cookies that all of the shell's windows share. */
export interface SchoolRequests {
  request(
    request: Pick<HttpRequest, 'method' | 'url' | 'json' | 'timeoutMs'>,
  ): Promise<Pick<HttpResponse, 'status' | 'body'>>
  /** The data address of a picture. */
  picture(url: string): Promise<string>
}

/** The shell's own pages may ask any school, for the teacher chooses one; the others only the chosen school's REST calls. */
export function registerSchoolRequests({ net, services, windows }: Pick<Shell, 'net' | 'services' | 'windows'>): void {
  const kinds: PageKind[] = [...OWN_PAGES, 'session', 'provider']
  services.provide<Partial<SchoolRequests>>('school-requests', kinds, ({ kind }) => {
    const isOfSchool = kind === 'session' || kind === 'provider'
    const allowed = (url: string) => {
      const tenant = String(windows.shared.get('tenant') ?? '')
      if (kind !== 'shell' && !(tenant && isCallOf(tenant, url))) throw new Error(`This page may not ask ${url}`)
      return url
    }
    return {
      async request({ method, url, json, timeoutMs }) {
        // A school could lead its own page to what the teacher may see elsewhere.
        const options = { json, timeoutMs, staysAtServer: isOfSchool, asksUser: true }
        const { status, body } = await net.request({ method, url: allowed(url), ...options })
        return { status, body }
      },
      // Its own page loads pictures by itself.
      ...(!isOfSchool && { picture: async (url: string) => downloadPicture(net, allowed(url)) }),
    }
  })
}

async function downloadPicture(net: Shell['net'], url: string): Promise<string> {
  const folder = await FileSystemUtils.createTempDirectory()
  const file = join(folder, 'picture')
  try {
    await net.download(url, file)
    const bytes = await FileSystemUtils.readFile(file)
    const { fileTypeFromBuffer } = await import('file-type')
    const { mime = '' } = (await fileTypeFromBuffer(bytes)) ?? {}
    if (!mime.startsWith('image/')) throw new Error(`${url} is no picture`)
    return `data:${mime};base64,${bytes.toString('base64')}`
  } finally {
    await FileSystemUtils.removeDirectory(folder)
  }
}

function isCallOf(tenant: string, address: string): boolean {
  return new URL(address).href.startsWith(`${new URL(tenant).href.replace(/\/$/, '')}/fundara/`)
}
