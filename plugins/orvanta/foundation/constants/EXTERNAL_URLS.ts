import { AppConfig } from '../users/AppConfig.ts'
import { LEGAL_PATHS } from './LEGAL_PATHS.ts'

/** The legal pages on the tenant's content site, whose address is only known once its configuration has come. */
export const EXTERNAL_URLS = Object.defineProperties(
  {},
  Object.fromEntries(
    Object.entries(LEGAL_PATHS).map(([name, path]) => [
      name,
      { enumerable: true, get: () => AppConfig.dotCmsUrl() + path },
    ]),
  ),
) as { readonly [Name in keyof typeof LEGAL_PATHS]: string }
