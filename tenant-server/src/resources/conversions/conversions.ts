/*
 * Answers with pictures of documents and web pages, or with the count of a document's pages. The
 * two requests about a file pass requireFile before anything else, then work within inSteps and
 * besideOwn, while the drawing and counting is left to openPages.ts. The tile of a web page is
 * made from its address alone.
 */
import { z } from 'zod'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { FileAnswer } from '../../http/FileAnswer.ts'
import { id } from '../../http/fields.ts'
import { inSteps } from '../../http/inSteps.ts'
import { resource } from '../../http/resource.ts'
import { requireFile } from '../files/files.ts'
import { besideOwn } from '../files/shownPicture.ts'
import { thumbnailOf } from '../files/thumbnailOf.ts'
import { countPages, pageOf } from './openPages.ts'

/** Pictures of what a page can't show by itself. Those of a file have its rights. */
export const conversions = resource({
  'GET /resource/downloadResourcePage': {
    access: 'public',
    query: { resourceId: id, pageNumber: z.number().int().default(1), thumbnail: z.boolean().optional() },
    answer: async (call) => {
      const { resourceId, pageNumber, thumbnail } = call.query
      const file = requireFile(call, resourceId, pageNumber)
      // The name holds all that the answer depends on: file, page and size.
      return inSteps(`page ${file.id} ${pageNumber} ${thumbnail}`, call.query, () =>
        besideOwn(call.db, file, async () => {
          // Without a small picture, the page itself is given, the first one by default.
          const small = thumbnail ? await thumbnailOf(call.files, file) : undefined
          return call.files.answer(small ?? (await pageOf(call, file, pageNumber)))
        }),
      )
    },
  },
  /** For a document that is listed without pages: it may get them now, and else the answer says why not. */
  'GET /resource/pages': {
    access: 'public',
    mayNeedSignIn: true,
    query: { resourceId: id },
    answer: (call) => {
      const file = requireFile(call, call.query.resourceId)
      return inSteps(`pages ${file.id}`, call.query, () => besideOwn(call.db, file, () => countPages(call, file)))
    },
  },
  /** Stands for a web page. Nothing is fetched for it. */
  'GET /resource/get/thumbnail': {
    access: 'public',
    query: { url: z.string().max(8000).default('') },
    answer: ({ query: { url } }) => {
      // What is no address gives a tile without a name instead of an error.
      const host = URL.canParse(url) ? new URL(url).hostname.replace(/^www\./, '') : ''
      const headers = { 'Cache-Control': 'public, max-age=86400' }
      // A long name loses its beginning, as its end tells more about whose it is.
      return new FileAnswer('image/svg+xml', Buffer.from(tileOf(host.slice(-60))), { headers })
    },
  },
})

function tileOf(host: string): string {
  // Longer names get smaller letters: the 11 of example.org stay at 40, while 60 come down to 11.
  const size = Math.min(40, Math.floor(700 / Math.max(1, host.length)))
  return `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="360" viewBox="0 0 480 360">
  <path d="M0 0h480v360H0z" fill="#f1eef8"/>
  <g fill="none" stroke="#6b5791" stroke-width="6"><circle cx="240" cy="140" r="52"/><ellipse cx="240" cy="140" rx="22" ry="52"/><path d="M188 140h104"/></g>
  <text x="240" y="260" font-family="system-ui, sans-serif" font-size="${size}" text-anchor="middle" fill="#231f33">${escapeHtml(host)}</text>
</svg>`
}
