import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import type { Log } from '../Log.ts'

/** Requests of one connection. Most browsers wait for each answer, but one may ask for a page’s pictures in a row. */
const MOST_UNANSWERED = 30

const unanswered = new WeakMap<Socket, number>()

/**
 * Ends a connection that asks on and on without a wait for the answers: a single one would fill the memory, and the line in
 * which everybody's requests stand. True: it has ended.
 */
export function cutFlood({ socket }: IncomingMessage, response: ServerResponse, log: Log): boolean {
  // More had arrived in the same packet.
  if (socket.destroyed) return true
  const count = (unanswered.get(socket) ?? 0) + 1
  unanswered.set(socket, count)
  response.once('close', () => unanswered.set(socket, (unanswered.get(socket) ?? 1) - 1))
  if (count <= MOST_UNANSWERED) return false
  log.add({ kind: 'refused', text: 'closed a connection that waits for no answer' })
  socket.destroy()
  return true
}
