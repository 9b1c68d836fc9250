import { LocaleStore } from './LocaleStore.ts'

/** Marks the page with the language of the chosen locale and its direction. */
export function initializeLocale(): void {
  const { documentElement, body } = document
  documentElement.lang = LocaleStore.getLanguageId()
  body.classList.add('ov-body')
  if (!LocaleStore.isRTL()) return
  documentElement.dir = 'rtl'
  body.dir = 'rtl'
  body.style.direction = 'rtl'
  body.classList.add('lang-rtl', 'rtl')
}
