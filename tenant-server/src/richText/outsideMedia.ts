import type { NewCard } from '#lesson/model/Lesson.ts'
import { refusal } from '../http/refusal.ts'

const MEDIA = /<(?:img|audio|source)\b[^>]*?\ssrc="([^"]*)"[^>]*>/g
/** A page may name the school before the path of a file. */
const SCHOOL = /^((?:url\()?["']?)https?:\/\/[^/\\]+(?=\/fundara\/resource\/)/i
const OUTSIDE = /^(?:url\()?["']?(?:[a-z][\w+.-]*:|[/\\]{2})/i
const NAMES = ['url', 'thumbnail', 'backgroundImage']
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

/** What a card loads by itself from outside the school, as it stands there. */
export function findOutsideMedia({ styles, components = [] }: NewCard): string[] {
  const records = [styles, ...components.flatMap((one) => [one.styles, one.blob])] as (
    | Record<string, unknown>
    | undefined
  )[]
  const named = records.flatMap((record) => NAMES.map((name) => record?.[name]))
  const written = components.flatMap(({ blob }) =>
    [...String(blob?.content ?? '').matchAll(MEDIA)].map(([, src]) => src),
  )
  const addresses = [...named, ...written].filter((value) => typeof value === 'string')
  return [...new Set(addresses.filter((address) => atSchool(address) !== address))]
}

/** A learner's card as JSON, without outside media that weren't on the card that the learner was given. */
export function leaveOutMedia(card: string, outside: readonly string[], given: object): string {
  const known = outside.length > 0 ? JSON.stringify(given) : ''
  const inJson = (text: string) => JSON.stringify(text).slice(1, -1)
  const foreign = outside.filter((address) => !known.includes(inJson(address)))
  if (foreign.length > MOST_FOREIGN) throw refusal(400, 'error.invalid.request')
  return foreign.reduce((text, address) => text.replaceAll(inJson(address), () => inJson(atSchool(address))), card)
}

/** The address as a path of the school, or the empty text. */
function atSchool(address: string): string {
  // Browsers pass over blanks and control characters.
  const bare = address.replace(/[\s\p{Cc}]/gu, '')
  if (SCHOOL.test(bare)) return bare.replace(SCHOOL, '$1')
  return OUTSIDE.test(bare) ? '' : address
}
