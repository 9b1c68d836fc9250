import { z } from 'zod'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { findDeviceMembers } from '../sessions/devices.ts'
import { allowsFrame } from './allowsFrame.ts'

/** Headers that a page may hear back; cookies and credentials never leave the server again. */
const ECHOED = ['accept-language', 'user-agent']
const MOST_IDS = 1000

/** What pages ask about the connection itself. */
export const requests = resource({
  'GET /request/headers': {
    access: 'public',
    answer: ({ headers }) => Object.fromEntries(ECHOED.map((name) => [name, headers[name] ?? ''])),
  },
  'GET /request/url/header/embeddable': {
    access: 'public',
    query: { url: z.string().max(4000) },
    answer: async (call) => {
      const { fetchOutside, query, origin } = call
      // Guests of a class see its cards too. Strangers have no address fetched for them.
      if (!call.user && findDeviceMembers(call).length === 0) throw refusal(401, MESSAGE_KEYS.notLoggedIn)
      const answer = await fetchOutside(query.url, { headersOnly: true })
      if (answer.status >= 400 || !allowsFrame(answer, origin)) throw refusal(400, 'lesson.error.notEmbeddable')
      return true
    },
  },
  'GET /request/ping': { access: 'public', answer: () => true },
  /** Guests of a class answer polls without an account, and each answer needs an id. */
  'GET /uuid/generate': {
    access: 'public',
    query: { size: z.number().optional() },
    answer: ({ query, newId }) => {
      const size = Math.min(Math.max(0, Math.floor(query.size ?? 1)), MOST_IDS)
      return Array.from({ length: size }, newId)
    },
  },
})
