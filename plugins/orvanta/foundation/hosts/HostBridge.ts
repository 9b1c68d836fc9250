// Kept for its names: nothing in the product uses this file.

import { ErrorLog } from '../utils/ErrorLog.ts'
import { hostClient } from './HostClient.ts'
import { type HostedFrame, hostServer } from './HostServer.ts'
import type { HostRequest } from './hostMessages.ts'
import { NativeServices } from './NativeServices.ts'

/** Between a page that only the device's own page can help and that page. The hosting page starts both roles. */
export const HostBridge = {
  startServer: (frame: HostedFrame) => hostServer.start(frame, answer),
  serverEvent: (event: string) => hostServer.forward(event),
  serverEventTrigger: (event: string) => hostServer.send({ event }),
  startClient: () => hostClient.start(),
  request: hostClient.request.bind(hostClient),
  isClient: () => hostClient.isClient(),
  clientEvent: (event: string, handler: () => unknown) => hostClient.listen(event, handler),
}

/** A request that can't be answered, or whose operation fails, gets no reply. */
async function answer({ ID, type, call, args }: HostRequest): Promise<void> {
  // Whoever has received the message finishes first.
  await undefined
  const service = ownMember(NativeServices, type)
  const operation = ownMember(service, call)
  if (typeof operation !== 'function') return
  try {
    const answered = Reflect.apply(operation, service, args)
    if (answered instanceof Promise) hostServer.send({ ID, result: await answered })
  } catch (error) {
    // Somebody who takes no picture after all gives no reason.
    if (error !== undefined) ErrorLog.error(`HostBridge -> ${type}.${call}`, error)
  }
}

/** The names come from another page, which must not reach what every object inherits. */
function ownMember(owner: unknown, name: string): unknown {
  const isOwner = (typeof owner === 'object' && owner !== null) || typeof owner === 'function'
  return isOwner && Object.hasOwn(owner, name) ? (owner as Record<string, unknown>)[name] : undefined
}
