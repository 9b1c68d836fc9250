import { PRODUCTION_HOST, PUBLIC_WEB_HOST } from '#foundation/rest/deployment.ts'
import { Environment } from '#foundation/rest/Environment.ts'

const REGEX = /^(ftp|https?|file):\/\//i
const BASE64_REGEX = /^data:image\/.*base64/

/** The address at which a page element can load what a component names. */
export function platformUrl(value = ''): string {
  if (REGEX.test(value) || value.startsWith('data:image')) return value
  if (value.startsWith('url(data:image')) return value.slice('url('.length, -1)
  return `${Environment.url ?? ''}${value.startsWith('/') ? '' : '/'}${value}`
}

/** Moves an address of the public web host to the production host, where an installation has the two. */
export function cleanURL(address = ''): string {
  if (!address || !PUBLIC_WEB_HOST || !PRODUCTION_HOST) return address
  return address.replace(`//${PUBLIC_WEB_HOST}.`, `//${PRODUCTION_HOST}.`)
}

/** @public */
export const MediaUrl = { REGEX, BASE64_REGEX, platformUrl, cleanURL }
