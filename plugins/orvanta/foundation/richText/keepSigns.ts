import { KEPT_TAGS } from './keptMarkup.ts'

const OTHER_TAGS = `html head body meta link style script iframe object embed video svg math form button select textarea
  font center big tt cite kbd dl dt dd section article main header footer o:p`
const NAMES = [...KEPT_TAGS, ...OTHER_TAGS.split(/\s+/)]

/** A tag as people and programs write it, or a comment. "a<b and c>d" has none, nor has "List<String>". */
const MARKUP = new RegExp(`<(?:!--|/?(?:${NAMES.join('|')})(?:\\s*/?|\\s+[\\w:-]+\\s*=[^<>]*)>)`, 'i')

export const hasMarkup = (text: string): boolean => MARKUP.test(text)

/** A text as HTML. In one without markup, such as a typed description, "x<y" would take all behind it for a tag. */
export const keepSigns = (text: string): string => (hasMarkup(text) ? text : text.replaceAll('<', '&lt;'))
