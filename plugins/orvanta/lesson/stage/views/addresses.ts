import { Environment } from '#foundation/rest/Environment.ts'
import { mayLoadByItself } from '#foundation/richText/addresses.ts'
import type { NewCard } from '../../model/Lesson.ts'
import { cleanURL, platformUrl } from '../../model/MediaUrl.ts'

/** Where the page loads what a component names. Paths belong to the prefix's server, if one is given. */
export function mediaAddress(url: string | undefined, urlPrefix = ''): string {
  if (!url || !mayLoadByItself(url)) return ''
  if (/^(data|blob):/.test(url)) return url
  return urlPrefix && url.startsWith('/') ? urlPrefix + url : platformUrl(cleanURL(url))
}

/** The address of a card's background picture, or the empty text. */
export function backgroundAddress({ styles, _bgLocalPath }: NewCard, urlPrefix = ''): string {
  const stored = typeof _bgLocalPath === 'string' && _bgLocalPath ? _bgLocalPath : (styles?.backgroundImage ?? '')
  const address = stored
    .trim()
    .replace(/^url\((.*)\)$/s, '$1')
    .replace(/^(["'])(.*)\1$/s, '$2')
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
