import { Environment } from '#foundation/rest/Environment.ts'
import { mayLoadByItself, mayPlayByItself, readAddress } from '#foundation/richText/addresses.ts'
import type { NewCard } from '../../model/Lesson.ts'
import { cleanURL, platformUrl } from '../../model/MediaUrl.ts'

/** Of the addresses that hold their picture, what the last ones were found to name: to read a photo's takes 30 ms. */
const pictures = new Map<string, string>()
/** More than there are on one learner's drawing, which may show each of them hundreds of times. */
const MOST_KEPT = 50

/** Where the page loads a picture that a component names. Paths belong to the prefix's server, if one is given. */
export function mediaAddress(stored?: string | null, urlPrefix?: string): string {
  if (!stored?.startsWith('data:')) return findMedia(stored, urlPrefix, mayLoadByItself)
  const address = pictures.get(stored) ?? findMedia(stored, urlPrefix, mayLoadByItself)
  pictures.delete(stored)
  pictures.set(stored, address)
  if (pictures.size > MOST_KEPT) pictures.delete(pictures.keys().next().value!)
  return address
}

/** The same for a sound or a film. */
export const playedAddress = (stored?: string | null, urlPrefix?: string): string =>
  findMedia(stored, urlPrefix, mayPlayByItself)

/** Lessons' files may say that there is none. */
function findMedia(stored: string | null | undefined, urlPrefix = '', mayLoad: (address: string) => boolean): string {
  const url = readAddress(stored ?? '')
  if (!url || !mayLoad(url)) return ''
  if (/^(data|blob):/.test(url)) return url
  return urlPrefix && url.startsWith('/') ? urlPrefix + url : platformUrl(cleanURL(url))
}

/** The address of a card's background picture, or the empty text. */
export function backgroundAddress({ styles, _bgLocalPath }: NewCard, urlPrefix = ''): string {
  const stored = typeof _bgLocalPath === 'string' && _bgLocalPath ? _bgLocalPath : (styles?.backgroundImage ?? '')
  const address = readAddress(stored)
  if (!address || address === 'none' || !mayLoadByItself(address)) return ''
  return urlPrefix && address.startsWith('/') ? urlPrefix + address : Environment.getMappedURL(address)
}

/** The address of a page that may be framed or linked, or the empty text: none that runs as script or brings its own. */
export function pageAddress(url: string | undefined, urlPrefix = ''): string {
  const text = url?.trim() ?? ''
  if (text.startsWith('/') && !text.startsWith('//')) return mediaAddress(text, urlPrefix)
  // Teachers type "example.org" and mean the web.
  const address = /^[a-z][a-z\d+-]*:/i.test(text) ? text : `https://${text.replace(/^\/\//, '')}`
  const isPage = /^(https?|file):\/\/./i.test(address) && URL.canParse(address)
  return isPage && mayLoadByItself(address) ? cleanURL(address) : ''
}
