import { logService } from '#common/LogService.ts'
import { getAppLocale } from '#common/shell/locale.ts'

type AgreementFiles = Record<string, () => Promise<string>>

const agreements: AgreementFiles = import.meta.glob<string>('./eula/eula-*.html', { query: '?raw', import: 'default' })

/** The licence agreement in the system's language, else in English; nothing when none can be read. */
export async function readAgreement(files = agreements, locale = getAppLocale()): Promise<string | undefined> {
  for (const code of [locale, 'en']) {
    try {
      const text = await files[`./eula/eula-${code}.html`]?.()
      if (text) return text
    } catch (error) {
      logService.error(`readAgreement: the file for "${code}"`, error)
    }
  }
  return undefined
}
