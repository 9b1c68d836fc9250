import { host } from '../host.ts'
import { getAppLocale } from '../services/locale.ts'

/** The browser picks the fonts by the language of a page's texts, and some languages turn the page round. */
document.documentElement.lang = getAppLocale()
document.documentElement.dir = host.flags.isRTL ? 'rtl' : 'ltr'
