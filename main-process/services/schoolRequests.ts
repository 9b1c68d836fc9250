import type { HttpRequest, HttpResponse } from '#host/types.ts'
import type { Shell } from '../shell.ts'

/** Requests of pages, sent by main with the cookies that all of the shell's windows share. */
export interface SchoolRequests {
  request(
    request: Pick<HttpRequest, 'method' | 'url' | 'json' | 'timeoutMs'>,
  ): Promise<Pick<HttpResponse, 'status' | 'body'>>
}

/** The shell's own pages may ask any school, for the teacher chooses one; the others only the chosen school's REST calls. */
export function registerSchoolRequests({ net, services, windows }: Pick<Shell, 'net' | 'services' | 'windows'>): void {
  const send: SchoolRequests['request'] = async ({ method, url, json, timeoutMs }) => {
    const { status, body } = await net.request({ method, url, json, timeoutMs })
    return { status, body }
  }
  services.provide<SchoolRequests>('school-requests', ['shell', 'offline', 'session', 'provider'], ({ kind }) => ({
    request: async (request) => {
      const tenant = String(windows.shared.get('tenant') ?? '')
      if (kind !== 'shell' && !(tenant && isCallOf(tenant, request.url)))
        throw new Error(`This page may not ask ${request.url}`)
      return send(request)
    },
  }))
}

function isCallOf(tenant: string, address: string): boolean {
  return new URL(address).href.startsWith(`${new URL(tenant).href.replace(/\/$/, '')}/fundara/`)
}
