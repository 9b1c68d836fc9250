/*
 * Sends one web, image or video search to the search server in the school's drive settings and
 * turns its JSON results into drive items. The kind picks both the category asked for and the
 * object type of the items. Each result's address goes through toWebAddress, and a result that is
 * left without one drops out.
 */
import { z } from 'zod'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { type Answer, answer } from '../../../http/envelope.ts'
import { refusal } from '../../../http/refusal.ts'
import type { Call } from '../../../http/resource.ts'
import { LIMITS, readAnswer } from './OutsideSource.ts'

const KINDS = {
  image: { categories: 'images', objectType: 'IMAGE' },
  video: { categories: 'videos', objectType: 'VIDEO' },
  web: { categories: 'general', objectType: 'URL' },
}

const text = z.string().nullish()
const found = z.object({
  results: z.array(
    z.object({ url: text, title: text, content: text, img_src: text, thumbnail_src: text, thumbnail: text }),
  ),
})

/** A page of what the school's search server finds, with its strictest filter for what is unfit for children. */
export async function searchWeb(
  call: Call,
  contentType: keyof typeof KINDS,
  words: string,
  pageNumber: number,
): Promise<Answer> {
  const { searchUrl } = call.settings.driveSources
  if (!searchUrl) throw refusal(409, 'error.web.search.not.available')
  // Blank words are answered with an empty list, without a request to the search server.
  if (!words.trim()) return answer([], { hasNextPage: false })
  const { categories, objectType } = KINDS[contentType]
  // Our pages count from 0 and the server's from 1, so page 0 is asked for as pageno=1.
  const query = new URLSearchParams({
    q: words,
    categories,
    pageno: String(pageNumber + 1),
    safesearch: '2',
    format: 'json',
  })
  // The set address may already end in a slash or in the search path: host, host/ and host/search/
  // all become host/search.
  const address = `${searchUrl.replace(/\/(search\/?)?$/, '')}/search?${query}`
  const { results } = await readAnswer(await call.fetchOutside(address, LIMITS.answer), found)
  const items = results.flatMap((result) => {
    const url = toWebAddress((contentType === 'image' ? result.img_src : result.url) ?? '')
    const thumbnail = toWebAddress(result.thumbnail_src || result.thumbnail || '')
    const pictures = { thumbnailPath: thumbnail, thumbNailUrl: thumbnail }
    return url
      ? {
          id: url,
          url,
          title: result.title || url,
          description: result.content,
          objectType,
          external: true,
          ...pictures,
        }
      : []
  })
  // Judged by the raw results, so a page whose results were all dropped still leads on to the
  // next.
  return answer(items, { hasNextPage: results.length > 0, currentPageNumber: pageNumber })
}
