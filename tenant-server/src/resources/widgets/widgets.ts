import { z } from 'zod'
import { MESSAGE_KEYS, REST_ROOT } from '../../../contract/paths.ts'
import { redirectTo } from '../../http/FileAnswer.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { requireFile } from '../files/files.ts'
import { findFile, findVariant } from '../files/records.ts'
import { partOf, START_PAGE } from './records.ts'

/** A widget fetches some of its files only while it is used, which may take a whole lesson. */
const KEY_LASTS = 60 * 60_000
const KEY = z.object({ widget: z.string(), endsAt: z.number() })

/** A widget's page has no origin, and so sends no cookies: whoever may read it gets a key for its files. */
export const widgets = resource({
  'GET /resource/:id/index.html': {
    access: 'public',
    answer: (call) => {
      const key = { widget: requireFile(call, call.params.id).id, endsAt: call.now + KEY_LASTS }
      return redirectTo(`${REST_ROOT}/widget/${call.vault.seal(JSON.stringify(key))}/${START_PAGE}`)
    },
  },
  'GET /widget/:key/:path': {
    access: 'public',
    anyOrigin: true,
    takesRest: true,
    answer: (call) => {
      const { db, files, params } = call
      const file = findFile(db, readKey(call, params.key))
      const part = file && findVariant(db, file, partOf(params.path))
      if (!part) throw refusal(400, 'error.resource.not.found')
      return files.answer(part, {
        headers: {
          'Content-Disposition': 'inline',
          'Content-Security-Policy': 'sandbox allow-scripts',
          // The key stands in the address.
          'Referrer-Policy': 'no-referrer',
          'Cache-Control': 'private, max-age=3600',
        },
      })
    },
  },
})

function readKey({ vault, now }: Call, sealed: string): string {
  try {
    const { widget, endsAt } = KEY.parse(JSON.parse(vault.unseal(sealed)))
    if (now < endsAt) return widget
  } catch {
    // It is none of our keys.
  }
  throw refusal(403, MESSAGE_KEYS.accessDenied)
}
