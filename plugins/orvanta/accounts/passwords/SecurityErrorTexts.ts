import { lang } from '#foundation/locale/lang.ts'
import { FailedRequest } from '#foundation/rest/request.ts'

/** Turns whatever the back-end says about a refused sign-in, password or registration into one text. */
export const SecurityErrorTexts = { getErrorTexts, getDirectErrorMapping, doubleCheck, multiMessage }

/** Takes a key, a record with one, an envelope, a failed request or a list of them. */
function getErrorTexts(value: unknown): string {
  const key = keyOf(value)
  if (key !== undefined) return getDirectErrorMapping(key) ?? defaultText()
  if (value instanceof FailedRequest) return getErrorTexts(value.responseJSON)
  if (Array.isArray(value)) return multiMessage(Array.isArray(value[0]) ? value.flat() : value)
  if (!isRecord(value)) return defaultText()
  return Array.isArray(value.errorMsgKeys) ? multiMessage(value.errorMsgKeys) : getErrorTexts(Object.values(value))
}

/** The text of a back-end key. Texts that are ready pass, and so does a key without a text. */
function getDirectErrorMapping(key?: string): string | undefined {
  if (!key) return undefined
  return textOf(key) ?? key
}

/** The text that stands under a key's compact form, such as "errorLoginWrongRole". */
function doubleCheck(value: unknown): string {
  const key = keyOf(value)
  if (key === undefined) {
    if (Array.isArray(value)) return multiMessage(value)
    return isRecord(value) && Array.isArray(value.errorMsgKeys) ? multiMessage(value.errorMsgKeys) : defaultText()
  }
  if (key.includes(' ')) return key
  const [first = '', ...others] = key.toLowerCase().split('.')
  return textOf(first + others.map((part) => part.charAt(0).toUpperCase() + part.slice(1)).join('')) ?? defaultText()
}

/** One text of many keys, each said once. What has no text of its own is left out. */
function multiMessage(list: readonly unknown[]): string {
  const texts = [...new Set(list)].flatMap((entry) => {
    if (typeof entry === 'string' && entry.includes(' ')) return [entry]
    if (typeof entry !== 'string' && !Array.isArray(entry)) return []
    const text = getErrorTexts(entry)
    return text === defaultText() ? [] : [text]
  })
  return texts.join(' ') || defaultText()
}

function keyOf(value: unknown): string | undefined {
  const key = isRecord(value) ? value.error : value
  return typeof key === 'string' ? key : undefined
}

function textOf(key: string): string | undefined {
  const texts: Record<string, string> = lang.security.errorCodes
  return Object.hasOwn(texts, key) ? texts[key] : undefined
}

const defaultText = () => lang.security.errorCodes.default

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
