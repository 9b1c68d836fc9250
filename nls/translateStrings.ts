/*
 * Lays a translation over the English texts. The English tree alone decides which keys the result
 * has.
 */
import { type TextTree, translate, type Wording } from '../plugins/orvanta/strings/translate.ts'
import { english } from './english.ts'

/** The shell's texts in a language; what has no translation yet stays English. */
export function translateStrings(wording: Wording): TextTree {
  return fill(english, translate(english, wording))
}

function fill(tree: TextTree, translated: TextTree): TextTree {
  return Object.fromEntries(
    Object.entries(tree).map(([key, value]) => {
      // Only null or undefined falls back to English; an empty translation is kept.
      const text = translated[key] ?? value
      // Where English has a branch but the translation a plain text, the whole branch stays
      // English.
      return [key, isBranch(value) ? fill(value, isBranch(text) ? text : {}) : text]
    }),
  )
}

/**
 * A list counts as one text and is replaced whole, not item by item.
 */
function isBranch(value: TextTree[string]): value is TextTree {
  return typeof value === 'object' && !Array.isArray(value)
}
