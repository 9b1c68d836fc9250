import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { SCHOOL_TIME, START_ANSWERS, STUDENT_ENTRANCE, WEB_ROOT } from '../../contract/paths.ts'
import type { Gateway } from '../http/Gateway.ts'
import { pack } from '../http/pack.ts'
import { drawEntrance, type EntranceUser } from './drawEntrance.ts'
import { drawHome, type Features, type HomeFacts } from './drawHome.ts'
import { findRedirect } from './redirects.ts'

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
    const address = request.url ?? ''
    const path = address.split('?', 1)[0]
    const target = findRedirect(address)
    // Only learners type their address anew each time.
    const longAddress = target?.includes('#') ? target : undefined
    const isStart = longAddress !== undefined || path === WEB_ROOT || path === `${WEB_ROOT}index.html`
    if (request.method !== 'GET' || !isStart) return false
    const html = await readFile(this.file, 'utf8').catch(() => undefined)
    if (html === undefined) return false

    const answers: Record<string, { status: number; body: unknown } | undefined> = {}
    for (const question of START_ANSWERS.questions) {
      answers[question] = await this.gateway.foretell(question, request, response)
    }
    const time = `${SCHOOL_TIME.attribute}="${this.gateway.now()}"`
    const element = `<script type="application/json" id="${START_ANSWERS.element}" ${time}>${scriptText(answers)}</script>`
    // Before all that fetches code later: what the browser has stored may run while the rest is still on its way.
    let page = html.replace('</body>', (end) => element + end)
    if (longAddress !== undefined) page = atAddress(page, longAddress)
    const asked = new URLSearchParams(address.slice(path?.length)).get('lang') || request.headers['accept-language']
    const language = /^[a-z]{2,3}(-[a-z\d]+)*/i.exec(asked ?? '')?.[0]
    const user = dataOf<HomeFacts & EntranceUser>(answers['POST /login/user'])
    if (path?.replace(/\/$/, '') === STUDENT_ENTRANCE.path) {
      page = withCodeLater(withDrawn(page, await drawEntrance(language, user)))
    } else if (longAddress === undefined) {
      const school = dataOf<{ features: Features }>(answers['POST /config/findTenantFeatureDetails'])
      page = withDrawn(page, await drawHome(language, user, school?.features))
    }
    const { bytes, headers } = await pack(request, page)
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

/** What an answer brings, if it is no refusal. */
const dataOf = <Data>(answer: { status: number; body: unknown } | undefined) =>
  answer?.status === 200 ? (answer.body as { data?: Data }).data : undefined

const withDrawn = (html: string, drawn: string) => html.replace('<div id="root"', (root) => drawn + root)

/** The application's code: its first script, what is fetched early for that, and the script that fetches a language's texts. */
const CODE =
  /<link rel="modulepreload"[^>]*>|<script type="module"[^>]*><\/script>|<script data-early>[\s\S]*?<\/script>/g

/** On a weak network everything that is fetched at once comes later. So the code waits until what is drawn can be shown. */
function withCodeLater(html: string): string {
  const code = html.match(CODE)?.join('') ?? ''
  const fetchCode = 'document.head.append(document.currentScript.previousElementSibling.content)'
  return html
    .replace(CODE, '')
    .replace('</body>', (end) => `<template>${code}</template><script>${fetchCode}</script>${end}`)
}

/** A redirect would cost a trip, so the page itself goes on from a short address to its own, before it loads anything. */
function atAddress(html: string, address: string): string {
  const goOn = `history.replaceState(null, '', ${scriptText(address)}); document.querySelector('base').remove()`
  return html.replace('<head>', (start) => `${start}<base href="${WEB_ROOT}"><script>${goOn}</script>`)
}

/** JSON in which nothing can end the script around it. */
const scriptText = (value: unknown) => JSON.stringify(value).replaceAll('<', '\\u003c')
