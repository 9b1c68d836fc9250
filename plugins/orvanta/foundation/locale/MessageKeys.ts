import type { Lang } from '#strings/root.ts'
import { decodeLang } from './decodeLang.ts'
import { lang } from './lang.ts'
import { stringFormat } from './StringFormatter.ts'

/** For each key that takes them, the value or values of its placeholders. */
export type MessageParams = Record<string, unknown>

/** Turns the back-end's message keys into texts. A key without a text stands for itself. */
export const MessageKeys = {
  getLang: (): Lang => lang,

  getValueByKey(texts: object, key: string, params?: MessageParams | null): string {
    const text = key.includes('.') ? decodeLang(key, texts) : undefined
    if (text === undefined) return key
    if (!params || !Object.hasOwn(params, key)) return text
    return stringFormat(text, ...[params[key]].flat())
  },

  updateKeyToString,
}

/** A list is changed in place, and its texts come back joined by line breaks; a record comes back as a new one. */
function updateKeyToString(keys: string | string[], params?: MessageParams | null): string
function updateKeyToString<T>(keys: T, params?: MessageParams | null): T
function updateKeyToString(keys: unknown, params?: MessageParams | null): unknown {
  if (typeof keys === 'string') return MessageKeys.getValueByKey(lang, keys, params)
  if (Array.isArray(keys)) {
    if (keys.length === 0) return keys
    keys.forEach((key, index) => {
      keys[index] = updateKeyToString(key, params)
    })
    return keys.join('<br/>')
  }
  if (typeof keys !== 'object' || keys === null) return keys
  return Object.fromEntries(Object.entries(keys).map(([name, key]) => [name, updateKeyToString(key, params)]))
}
