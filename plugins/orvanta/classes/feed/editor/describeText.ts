import { find } from 'linkifyjs'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { LONGEST_POST } from '#tenant-server/contract/feed.ts'

export interface TextChange {
  content: string
  rawContent: string
  exceedLimit: boolean
  isDirty: boolean
  links: string[]
}

/** A link counts once a blank follows it, which belongs to the match. */
export const linkRegex = /[-\w@:%+.~#?&/=]{2,256}\.[a-z]{2,4}(?:\/[-a-z\d]*\.?[@:%_+.~#?&/=])?[-\w@:%+.~#?&/=]?\s/gi

/** The markup counts too. */
export function charsLeftOf(html: string, charMax?: number): number {
  return (charMax || LONGEST_POST) - html.length
}

/** What the editor tells of its new text, given the one that its owner holds. */
export function describeText(html: string, held: string, charMax?: number): TextChange {
  const rawContent = TextUtils.get(html).trim()
  return {
    content: html,
    rawContent,
    exceedLimit: charsLeftOf(html, charMax) < 0,
    isDirty: html !== held && held !== rawContent && rawContent !== '',
    links: html.match(linkRegex) ?? [],
  }
}

/** The web addresses that have been typed to their end. File names and mail addresses are none. */
export function findTypedAddresses(html: string): string[] {
  const text = TextUtils.get(html.replace(/<\/(?:p|li)>(?=<)|<br\s*\/?>/g, '$&\n'))
  return find(text, 'url', { defaultProtocol: 'https' })
    .filter(({ href, end }) => /^https?:/i.test(href) && /^[.,;:!?)]*\s/.test(text.slice(end)))
    .map(({ href }) => href)
}
