import { sharedSettings } from '#common/shell/sharedSettings.ts'

/** The back-end of the public site stands beside it, at "prod."; every other school has one address for both. */
export function backEndAddress(address: string): string {
  const { publicSite } = sharedSettings()
  const [, scheme = '', host, rest = ''] = /^(https?:\/\/)?([^/:]+)(.*)$/.exec(address) ?? []
  return publicSite && host === publicSite ? `${scheme}prod.${host}${rest}` : address
}
