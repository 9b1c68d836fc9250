import { STUDENT_ENTRANCE, WEB_ROOT } from '../../contract/paths.ts'

/** Where a short address of the school leads, its query kept; nothing for any other address. */
export function findRedirect(address: string): string | undefined {
  const at = address.indexOf('?')
  const path = at < 0 ? address : address.slice(0, at)
  const query = at < 0 ? '' : address.slice(at)
  if (path === '/' || path === WEB_ROOT.slice(0, -1)) return WEB_ROOT + query
  if (path.replace(/\/$/, '') === STUDENT_ENTRANCE.path) return STUDENT_ENTRANCE.page.replace('#', `${query}#`)
  const [, code] = /^\/join\/([a-z\d]{1,20})\/?$/i.exec(path) ?? []
  return code && `${STUDENT_ENTRANCE.page.replace('#', `${query}#`)}/${code}`
}
