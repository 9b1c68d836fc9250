import { findLocale } from '#strings/loadLocaleBundles.ts'
import { LANGUAGE_COOKIE } from '#tenant-server/contract/language.ts'
import { readAskedLanguage } from '../rest/keepLanguage.ts'
import { readCookie, removeCookie, writeCookie } from '../utils/cookies.ts'
import { LocaleStore } from './LocaleStore.ts'

/** Marks the page with the language of its texts and dates, and their direction. What the chosen locale lacks is English. */
export function initializeLocale(): void {
  const { documentElement, body } = document
  documentElement.lang = findLocale(LocaleStore.getDateLanguageId()) ?? 'en'
  body.classList.add('ov-body')
  tellServer()
  window.addEventListener('focus', tellServer)
  if (!LocaleStore.isRTL()) return
  documentElement.dir = 'rtl'
  body.dir = 'rtl'
  body.style.direction = 'rtl'
  body.classList.add('lang-rtl', 'rtl')
}

/** Pages in several languages share the cookie: the one that is being used holds it. */
function tellServer(): void {
  if (readAskedLanguage() && LocaleStore.locale) writeCookie(LANGUAGE_COOKIE, LocaleStore.locale)
  else if (readCookie(LANGUAGE_COOKIE)) removeCookie(LANGUAGE_COOKIE)
}
