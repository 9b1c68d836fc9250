import type { IncomingMessage, ServerResponse } from 'node:http'
import { basename, dirname } from 'node:path'
import send from 'send'

/** Streams a file, or the range of it that is asked, or says that it hasn't changed. Headers that are set stay. */
export function sendFile(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
  return new Promise((resolve, reject) => {
    response.once('close', resolve)
    if (response.closed) return resolve()
    send(request, encodeURIComponent(basename(path)), { root: dirname(path), index: false, dotfiles: 'allow' })
      .on('error', (error: Error & { status?: number; headers?: Record<string, string> }) => {
        // A range beyond the end, or a condition that isn't met.
        if (error.status === 416 || error.status === 412) response.writeHead(error.status, error.headers).end()
        else reject(error)
      })
      .pipe(response)
  })
}
