import { cutTowers } from '#foundation/richText/cutTowers.ts'

/** It ends at the next bracket of either kind, so no text makes the search slow. */
export const TAG = /<(\/?)([a-z][a-z0-9]*)(?=[\s/>])([^<>]*)>/gi

const BREAKS = /^(?:p|div|br|li|h\d|t[dhr]|blockquote|pre|figure)$/i
const NAMED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: '\u00a0' }
const LAST_CODE_POINT = 0x10ffff

/** The words of rich text on one line, a formula as its LaTeX. It needs no page. */
export function plainText(html?: string | null): string {
  return tidy(decodeEntities((html ?? '').replace(TAG, (_tag, _end, name: string) => (BREAKS.test(name) ? ' ' : ''))))
}

/** A text in the one form that all its spellings share. To put a hundred thousand accents of one letter in order takes minutes. */
export function tidy(text: string): string {
  return cutTowers(text).normalize('NFC').replace(/\s+/g, ' ').trim()
}

/** Whether rich text shows anything: words, a picture or a sound. */
export function hasContent(html?: string | null): boolean {
  return plainText(html) !== '' || /<(?:img|audio)[\s>]/i.test(html ?? '')
}

export function countWords(html?: string | null): number {
  return plainText(html).match(/[^\s.,;]+/g)?.length ?? 0
}

/** The characters of rich text, with every space where it stands. */
export function textContent(html?: string | null): string {
  return decodeEntities((html ?? '').replace(TAG, ''))
}

/** A text as rich text, spelt as the editors write it. */
export function toHtml(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')
}

function decodeEntities(text: string): string {
  return text.replace(/&(?:#(\d{1,7})|#x([\da-f]{1,6})|([a-z]{2,4}));/gi, (entity, decimal, hex, name?: string) => {
    if (name) return NAMED[name.toLowerCase()] ?? entity
    const code = decimal ? Number(decimal) : Number.parseInt(hex, 16)
    return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : entity
  })
}
