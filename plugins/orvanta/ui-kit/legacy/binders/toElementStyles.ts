/*
 * Turns a stored style record or plain object into styles for React. Names are camel-cased before
 * the values are looked at, so `background-image` and `backgroundImage` take the same path through
 * `mapPicture`.
 */
import type { CSSProperties } from 'react'
import { Environment } from '#foundation/rest/Environment.ts'
import { ObservableRecord } from '../core/ObservableRecord.ts'

/** An element's style from a stored style record, with the addresses of pictures as the tenant's back-end has them. */
export function toElementStyles(stored: unknown): CSSProperties {
  const styles = stored instanceof ObservableRecord ? stored.toJSON() : ((stored ?? {}) as Record<string, unknown>)
  return Object.fromEntries(Object.entries(styles).map(([name, value]) => toStyle(toCamelCase(name), value)))
}

function toStyle(name: string, value: unknown): [string, unknown] {
  if (name === 'backgroundImage' && value) return [name, mapPicture(String(value))]
  // Blank text is left alone because `Number` would make it 0. "12" becomes 12, while "12px" stays
  // text.
  const isNumber = typeof value === 'string' && value.trim() !== '' && Number.isFinite(Number(value))
  return [name, isNumber ? Number(value) : value]
}

function mapPicture(value: string): string {
  const text = value.trim()
  const address = (text.startsWith('url(') ? (/^url\(([^)]*)\)/.exec(text)?.[1] ?? '') : text).trim()
  // Quotes are taken off for the mapping and put back after it: `url("a.png")` is mapped as
  // `a.png`.
  const quote = /^(["']).*\1$/.exec(address)?.[1] ?? ''
  const request = { url: quote ? address.slice(1, -1) : address }
  Environment.mapUrl(request)
  return `url(${quote}${request.url}${quote})`
}

/**
 * A leading hyphen counts too: `-webkit-transition` becomes `WebkitTransition`, the form that
 * React expects.
 */
const toCamelCase = (name: string) => name.replace(/-+(\w)/g, (_, letter: string) => letter.toUpperCase())
