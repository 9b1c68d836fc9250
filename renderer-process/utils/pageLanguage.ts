import { getAppLocale } from '#common/shell/locale.ts'
import { host } from '../host.ts'

/** The browser picks the fonts by the language of a page's texts, and some languages turn the page round. */
document.documentElement.lang = getAppLocale()
document.documentElement.dir = host.flags.isRTL ? 'rtl' : 'ltr'
