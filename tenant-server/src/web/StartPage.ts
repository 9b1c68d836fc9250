import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { START_ANSWERS, WEB_ROOT } from '../../contract/paths.ts'
import type { Gateway } from '../http/Gateway.ts'
import { pack } from './StaticFiles.ts'

/** The web application's document. It brings the answers to the questions with which every page starts, and so saves a trip. */
export class StartPage {
  private readonly file: string
  private readonly gateway: Gateway

  constructor(webFolder: string, gateway: Gateway) {
    this.file = join(webFolder, 'index.html')
    this.gateway = gateway
  }

  /** False: this is another request, or there is no web application. */
  async serve(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const path = (request.url ?? '').split('?', 1)[0]
    if (request.method !== 'GET' || (path !== WEB_ROOT && path !== `${WEB_ROOT}index.html`)) return false
    const html = await readFile(this.file, 'utf8').catch(() => undefined)
    if (html === undefined) return false

    const answers: Record<string, unknown> = {}
    for (const question of START_ANSWERS.questions) {
      answers[question] = await this.gateway.foretell(question, request, response)
    }
    // Nothing in there can end the element.
    const json = JSON.stringify(answers).replaceAll('<', '\\u003c')
    const element = `<script type="application/json" id="${START_ANSWERS.element}">${json}</script>`
    const { bytes, headers } = await pack(
      request,
      html.replace('</body>', (end) => element + end),
    )
    response.writeHead(200, {
      ...headers,
      'Content-Type': 'text/html; charset=utf-8',
      'Content-Length': bytes.length,
      // It is one user's, for one visit.
      'Cache-Control': 'no-store',
      'X-Content-Type-Options': 'nosniff',
    })
    response.end(bytes)
    return true
  }
}
