// Kept for its names: nothing in the product uses this file.

import { type HostEvent, type HostReply, type HostRequest, LOCAL_ORIGIN, readMessage } from './hostMessages.ts'

/** The element in which a store app shows a hosted page. */
export interface StoreAppView extends HTMLElement {
  invokeScriptAsync(name: string, ...texts: string[]): { start(): void }
}

export type HostedFrame = HTMLIFrameElement | StoreAppView

type Answer = (request: HostRequest) => void

/** A page that hosts another one in a frame. */
export class HostServer {
  private readonly page: Pick<Window, 'addEventListener'>
  private frame: HostedFrame | undefined
  private readonly sendEvent = ({ type }: Event) => this.send({ event: type })

  constructor(page: Pick<Window, 'addEventListener'>) {
    this.page = page
  }

  start(frame: HostedFrame, answer: Answer): void {
    this.frame = frame
    if (isView(frame)) {
      frame.addEventListener('MSWebViewScriptNotify', (event) => receive((event as Event & { value: string }).value))
      frame.addEventListener('MSWebViewDOMContentLoaded', () =>
        frame.invokeScriptAsync('eval', 'window.isHardwareClient = true').start(),
      )
    } else {
      const hosted = frame.contentWindow!
      Object.assign(hosted, { isHardwareClient: true })
      this.page.addEventListener('message', ({ source, data }) => {
        if (source === hosted) receive(data)
      })
    }

    function receive(text: unknown): void {
      const request = readMessage<HostRequest>(text)
      if (request) answer(request)
    }
  }

  /** Does nothing while the page hosts no other. */
  send(message: HostReply | HostEvent): void {
    const { frame } = this
    const text = JSON.stringify(message)
    if (!frame) return
    if (isView(frame)) frame.invokeScriptAsync('postClientMessage', text).start()
    else frame.contentWindow?.postMessage(text, LOCAL_ORIGIN)
  }

  /** Tells the hosted page of each such event of this page's document, once whoever asks for it. */
  forward(event: string): void {
    document.addEventListener(event, this.sendEvent)
  }
}

const isView = (frame: HostedFrame): frame is StoreAppView => 'invokeScriptAsync' in frame

export const hostServer = new HostServer(globalThis as unknown as Window)
