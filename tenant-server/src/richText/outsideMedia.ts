import { readAddress } from '#foundation/richText/addresses.ts'
import { holdsRichText } from '#lesson/model/holdsRichText.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { refusal } from '../http/refusal.ts'
import { BLANK, OTHERS } from './otherAttributes.ts'

const MEDIA = new RegExp(`<(?:img|audio|source)${OTHERS}${BLANK}src="([^"]*)"[^>]*>`, 'g')
/** As far as the address of a picture, in clean text. */
const PICTURE = new RegExp(`(<img${OTHERS}${BLANK}src=")([^"]*)`, 'g')
/** A page may name the school before the path of a file. */
const SCHOOL = /^https?:\/\/[^/\\]+(?=\/fundara\/resource\/)/i
const OUTSIDE = /^(?:[a-z][\w+.-]*:|[/\\]{2})/i
/** The school fetches it from the reader's own cloud drive, where anybody may have opened a file to all. */
const FROM_CLOUD = /outsideFile/
/** Of a card, a component, or the styles of either. */
const NAMES = ['url', 'thumbnail', 'backgroundImage', 'serverDomain', 'desktopLessonFolder', '_bgLocalPath']
/** Each is looked for in the whole card. */
const MOST_FOREIGN = 20

/**
 * What a learner has written, with pictures and sounds from the school alone. No learner's page has a tool for others,
 * and whoever reads the work would load whatever lies at their addresses.
 */
export function withoutOutsideMedia(html: string): string {
  return html.replace(MEDIA, (tag, address: string) => {
    const inSchool = atSchool(address)
    return inSchool ? tag.replace(address, () => inSchool) : ''
  })
}

/** Where pages find a picture of the web. */
type ToSchool = (url: string) => string

/** The address of a picture, or of a background, with which no page loads anything from outside the school. */
export function throughSchool(address: string, toSchool: ToSchool): string {
  const bare = readAddress(address)
  const url = URL.parse(bare)
  const isAtSchool = !url || SCHOOL.test(url.href)
  if (isAtSchool && FROM_CLOUD.test(withoutCodes(bare))) return ''
  if (!url || !/^https?:$/.test(url.protocol)) return address
  return writtenLike(address, isAtSchool ? url.href.replace(SCHOOL, '') : toSchool(url.href))
}

/** Some pages take the value as a style. */
export const writtenLike = (value: string, path: string) => (/^\s*url\(/i.test(value) ? `url("${path}")` : path)

/** The same for the pictures in a clean text. */
export function picturesThroughSchool(html: string, toSchool: ToSchool): string {
  return movePictures(html, (address) => throughSchool(address, toSchool))
}

/** The addresses of the pictures in a clean text, as they stand there. */
export function picturesIn(html = ''): ReadonlySet<string> {
  return new Set(Array.from(html.matchAll(PICTURE), ([, , written = '']) => written))
}

/** A clean text with other addresses for its pictures, but for the `known` ones. */
export function movePictures(html: string, move: (address: string) => string, known?: ReadonlySet<string>): string {
  return html.replace(PICTURE, (tag, start: string, written: string) => {
    if (known?.has(written)) return tag
    const address = written.replaceAll('&amp;', '&')
    const shown = move(address)
    return shown === address ? tag : start + shown.replaceAll('&', '&amp;')
  })
}

/** What a card loads by itself from outside the school, as it stands there. An embedded page is none of the school's. */
export function findOutsideMedia(card: NewCard): string[] {
  const { styles, components = [] } = card
  const records = [card, styles, ...components.flatMap((one) => [one.styles, one.blob])] as (
    | Record<string, unknown>
    | undefined
  )[]
  const named = records.flatMap((record) => NAMES.map((name) => record?.[name]))
  // Code that nobody has cleaned is looked at only as a whole: some would take hours.
  const written = components.flatMap((one) =>
    holdsRichText(one) ? [...String(one.blob?.content ?? '').matchAll(MEDIA)].map(([, src]) => src) : one.blob?.content,
  )
  const addresses = [...named, ...written].filter((value) => typeof value === 'string')
  return [...new Set(addresses.filter((address) => atSchool(address) !== address))]
}

/** A learner's card as JSON, without outside media that weren't on the card that the learner was given. */
export function leaveOutMedia(card: string, outside: readonly string[], given: object): string {
  const known = outside.length > 0 ? JSON.stringify(given) : ''
  const foreign: string[] = []
  for (const address of outside) {
    if (inJson(address).some((text) => known.includes(text))) continue
    foreign.push(address)
    // Nobody waits until thousands have been looked for.
    if (foreign.length > MOST_FOREIGN) throw refusal(400, 'error.invalid.request')
  }
  return foreign.reduce((text, address) => {
    const [value, attribute] = inJson(atSchool(address))
    const [foreignValue, foreignAttribute] = inJson(address)
    return text.replaceAll(foreignValue, () => value).replaceAll(foreignAttribute, () => attribute)
  }, card)
}

/** As a whole value and as an attribute in one: without the quotes, what is left of a longer address could be another. */
function inJson(address: string): [value: string, attribute: string] {
  const value = JSON.stringify(address)
  return [value, `\\${value.slice(0, -1)}\\"`]
}

/** As the school reads a path. */
const withoutCodes = (path: string) =>
  path.replace(/%([\da-f]{2})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))

/** The address as a path of the school, or the empty text. */
function atSchool(address: string): string {
  if (address.includes('<')) return ''
  // Browsers pass over blanks and control characters.
  const bare = readAddress(address).replace(/[\s\p{Cc}]/gu, '')
  if (FROM_CLOUD.test(withoutCodes(bare))) return ''
  if (SCHOOL.test(bare)) return writtenLike(address, bare.replace(SCHOOL, ''))
  return OUTSIDE.test(bare) ? '' : address
}
