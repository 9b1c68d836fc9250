import { FetchClient } from '../rest/FetchClient.ts'
import { readAskedLanguage } from '../rest/keepLanguage.ts'
import { writesDayFirst } from './writesDayFirst.ts'

export interface LocaleChoice {
  locale: string
  /** What a loading screen may say while there are no texts yet. */
  loading: string
}

const DEFAULT_LOCALE = 'en-US'
const RIGHT_TO_LEFT = new Set(['ar'])
/** Locales whose region changes the texts. */
const WHOLE_LOCALES = new Set(['en-GB', 'zh-TW', 'zh-CN'])

/** A host of its own that echoes the browser's headers, where the back-end can't. */
const HEADER_GATEWAY: string | undefined = import.meta.env?.VITE_LANGUAGE_FALLBACK_GATEWAY

/** The locale of the page: chosen once when it starts, kept until it is left. */
class PageLocaleStore {
  locale: string | undefined

  /** Inside the desktop shell, and without a network, the browser's language counts; elsewhere what it asks servers for. */
  initializeLocale(isLocal = true): Promise<LocaleChoice> {
    return isLocal ? this.initializeLocalLocale() : this.initializeTenantLocale()
  }

  async initializeLocalLocale(): Promise<LocaleChoice> {
    return this.finishInitialize({ locale: (await this.initializeFromQuery()) ?? navigator.language })
  }

  async initializeTenantLocale(): Promise<LocaleChoice> {
    return this.finishInitialize({ locale: (await this.initializeFromQuery()) ?? (await readAcceptedLocale()) })
  }

  /** The locale that the address asks for. */
  async initializeFromQuery(): Promise<string | undefined> {
    const value = readAskedLanguage() ?? ''
    try {
      return decodeURIComponent(value.replaceAll('+', ' ').replaceAll('/', '')) || undefined
    } catch {
      return undefined
    }
  }

  finishInitialize({ locale }: { locale?: string }): LocaleChoice {
    this.locale = locale || DEFAULT_LOCALE
    return { locale: this.locale, loading: 'Loading ...' }
  }

  isRTL(): boolean {
    return RIGHT_TO_LEFT.has(this.language)
  }

  /** The locale without its region, unless that changes the texts. */
  getLanguageId(): string {
    const { locale = DEFAULT_LOCALE } = this
    return WHOLE_LOCALES.has(locale) ? locale : this.language
  }

  /** The language whose dates the user is used to. The desktop shell asks for "en", in whichever country it stands. */
  getDateLanguageId(): string {
    const { locale = DEFAULT_LOCALE } = this
    return writesDayFirst(locale === 'en' ? navigator.language : locale) ? 'en-GB' : this.getLanguageId()
  }

  private get language(): string {
    return (this.locale ?? DEFAULT_LOCALE).split('-', 1)[0]!
  }
}

export const LocaleStore = new PageLocaleStore()

/** The first language that the browser asks servers for, which only a server can tell. */
async function readAcceptedLocale(): Promise<string | undefined> {
  const path = HEADER_GATEWAY ? `${HEADER_GATEWAY}/request/headers` : 'request/headers'
  try {
    const { data } = await FetchClient.get<Record<string, string>>(path, {
      withoutGateway: Boolean(HEADER_GATEWAY),
    })
    const accepted = data?.['Accept-Language'] ?? data?.['accept-language'] ?? ''
    const [language, region] = accepted.replace(/[,;*].*/, '').split('-')
    return region ? `${language}-${region.toUpperCase()}` : language
  } catch {
    return undefined
  }
}
