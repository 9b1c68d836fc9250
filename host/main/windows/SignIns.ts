import { randomUUID } from 'node:crypto'
import type { Protocol } from 'devtools-protocol'
import { Listeners } from '../../Listeners.ts'
import type { SignInChallenge } from '../../types.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import type { SignInWanted } from '../net/SignInWanted.ts'
import { OWN_PAGES } from '../ownPages.ts'
import type { SignInChallenges } from '../types.ts'
import type { KnownComputers } from './KnownComputers.ts'
import type { Page } from './Page.ts'
import { isUnsure, type PictureJudge, passPicture } from './webPictures.ts'

type Answer = Protocol.Fetch.AuthChallengeResponse

interface Waiting {
  challenge: SignInChallenge
  respond(response: Answer): void
}

const FROM_WEB = [{ urlPattern: 'http://*' }, { urlPattern: 'https://*' }]
/** By the first letter of the computer's name, as the browser writes it: files of this one have none, and wait for nobody. */
const FROM_OTHER_COMPUTERS = [...`!"$%&'()+,-.0123456789;=[_\`abcdefghijklmnopqrstuvwxyz{}~`].map((letter) => ({
  urlPattern: `file://${letter}*`,
}))

/**
 * HTTP sign-ins that servers and proxies ask of the windows' pages and of main. The user is asked for one after the other,
 * and each answer serves main's requests, and a proxy's also those of pages, for as long as the program runs. What stops pages' requests for that also looks at the pictures that come for our own pages, and refuses files of strangers' computers.
 */
export class SignIns implements SignInChallenges {
  private readonly listeners = new Listeners<{ challenge: [SignInChallenge] }>()
  private queue: Waiting[] = []
  private readonly known = new Map<string, Answer>()
  private readonly computers: KnownComputers
  private readonly pictureJudge: PictureJudge | undefined

  constructor(computers: KnownComputers, pictureJudge?: PictureJudge) {
    this.computers = computers
    this.pictureJudge = pictureJudge
  }

  on(listener: (challenge: SignInChallenge) => void): void {
    this.listeners.on('challenge', listener)
  }

  answer(id: string, username: string, password: string): void {
    this.settle(id, { response: 'ProvideCredentials', username, password })
  }

  cancel(id: string): void {
    this.settle(id, { response: 'CancelAuth' })
  }

  /** What signs main in at a server or proxy. */
  readonly find = (origin: string): string | undefined => {
    const { username, password } = this.known.get(origin) ?? {}
    return username === undefined ? undefined : `Basic ${Buffer.from(`${username}:${password}`).toString('base64')}`
  }

  /** Whether one of main's requests can be tried again, as the user has signed in since it was sent. */
  async askFor({ source, origin, sent }: SignInWanted): Promise<boolean> {
    if (this.find(origin) !== sent) return true
    return new Promise((resolve) => {
      const challenge = { id: randomUUID(), windowId: 'wheel', source, origin, realm: '' }
      this.enqueue({ challenge, respond: ({ response }) => resolve(response === 'ProvideCredentials') })
    })
  }

  /** Takes over the sign-ins of a page, in place of the browser's own prompt. */
  watch(page: Page): void {
    const { session } = page
    const pictureJudge = OWN_PAGES.includes(page.kind) ? this.pictureJudge : undefined
    const given = new Map<string, Answer>()
    const answer = (event: Protocol.Fetch.AuthRequiredEvent) => {
      const { source, origin } = event.authChallenge
      const isDocument = event.resourceType === 'Document' && event.frameId === page.mainFrameId
      if (isDocument || source === 'Proxy' || hasHostOf(page.url(), origin)) this.ask(page, event, given)
      else refuse(session, event)
    }
    this.intercept(session, answer, pictureJudge)
    // Frames from elsewhere run on their own, and their questions could pass for the school's.
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const frame = session.child(sessionId)
      if (targetInfo.type === 'iframe') this.intercept(frame, (event) => refuse(frame, event))
      frame.tell('Runtime.runIfWaitingForDebugger')
    })
    session.tell('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      // Workers would wait too, and nobody else lets them go.
      filter: [{ type: 'iframe' }, { type: 'worker' }],
    })
  }

  private intercept(
    session: DevToolsSession,
    ask: (event: Protocol.Fetch.AuthRequiredEvent) => void,
    pictureJudge?: PictureJudge,
  ): void {
    session.on('Fetch.requestPaused', (paused) => {
      const { requestId, request } = paused
      if (request.url.startsWith('file:') && !this.computers.has(request.url))
        session.tell('Fetch.failRequest', { requestId, errorReason: 'AccessDenied' })
      else if (pictureJudge && isUnsure(paused, pictureJudge)) void passPicture(session, paused, pictureJudge)
      else session.tell('Fetch.continueRequest', { requestId })
    })
    session.on('Fetch.authRequired', ask)
    session.tell('Fetch.enable', {
      handleAuthRequests: true,
      patterns: [
        ...FROM_WEB,
        ...FROM_OTHER_COMPUTERS,
        ...(pictureJudge
          ? FROM_WEB.map((place) => ({ ...place, resourceType: 'Image' as const, requestStage: 'Response' as const }))
          : []),
      ],
    })
  }

  /** A request that asks again after it was given an answer has had that refused. */
  private ask(
    page: Page,
    { requestId, authChallenge }: Protocol.Fetch.AuthRequiredEvent,
    given: Map<string, Answer>,
  ): void {
    const challenge: SignInChallenge = {
      id: requestId,
      windowId: page.windowId,
      source: authChallenge.source === 'Proxy' ? 'proxy' : 'server',
      origin: authChallenge.origin,
      realm: authChallenge.realm,
    }
    const respond = (authChallengeResponse: Answer) => {
      given.set(requestId, authChallengeResponse)
      page.session.tell('Fetch.continueWithAuth', { requestId, authChallengeResponse })
    }
    const known = challenge.source === 'proxy' ? this.known.get(new URL(challenge.origin).origin) : undefined
    if (known && known !== given.get(requestId)) respond(known)
    else this.enqueue({ challenge, respond })
  }

  private enqueue(waiting: Waiting): void {
    this.queue.push(waiting)
    if (this.queue.length === 1) this.listeners.emit('challenge', waiting.challenge)
  }

  /** One answer serves all requests that wait for the same server or proxy. */
  private settle(id: string, response: Answer): void {
    const settled = this.queue.find(({ challenge }) => challenge.id === id)?.challenge
    if (!settled) return
    const origin = new URL(settled.origin).origin
    if (response.response === 'ProvideCredentials') this.known.set(origin, response)
    const isSame = ({ challenge }: Waiting) => new URL(challenge.origin).origin === origin
    for (const waiting of this.queue.filter(isSame)) waiting.respond(response)
    this.queue = this.queue.filter((waiting) => !isSame(waiting))
    const next = this.queue[0]
    if (next) this.listeners.emit('challenge', next.challenge)
  }
}

function refuse(session: DevToolsSession, { requestId }: Protocol.Fetch.AuthRequiredEvent): void {
  session.tell('Fetch.continueWithAuth', { requestId, authChallengeResponse: { response: 'CancelAuth' } })
}

function hasHostOf(address: string, origin: string): boolean {
  return URL.canParse(address) && new URL(address).hostname === new URL(origin).hostname
}
