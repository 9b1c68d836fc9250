import { getAppLocale } from '#common/shell/locale.ts'
import { windowUrl } from '#common/shell/windowUrl.ts'

export interface WebAppPlace {
  /** A whole address, loaded in place of the web application's own. */
  orVantaURL?: string
  /** The school whose web application is shown; without it, the copy on this computer. */
  tenant?: string
  /** Without a leading "/"; may be empty. */
  route: string
  /** The route belongs to the path, not to the part after "#!". */
  urlRouter?: boolean
}

export function webAppAddress({ orVantaURL, tenant, route, urlRouter = false }: WebAppPlace): string {
  const page = orVantaURL || (tenant ? webAppOf(tenant) : windowUrl.offlineURL())
  return withLanguage(route ? `${page}${urlRouter ? '' : '#!'}/${route}` : page)
}

function webAppOf(tenant: string): string {
  return tenant.includes('localhost') || /\/orvanta\/?$/.test(tenant) ? tenant : `${tenant}/orvanta`
}

/** The web application looks for its language in the query, and after "#" only where there is no query. */
function withLanguage(address: string): string {
  if (/[?&]lang=/.test(address)) return address
  const [page = '', ...hash] = address.split('#')
  if (page.includes('?')) return [`${page}&lang=${getAppLocale()}`, ...hash].join('#')
  return `${address}?lang=${getAppLocale()}`
}
