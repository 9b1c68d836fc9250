import { LocaleStore } from './LocaleStore.ts'

/** Marks the page with the direction of the chosen locale. */
export function initializeLocale(): void {
  const { documentElement, body } = document
  body.classList.add('ov-body')
  if (!LocaleStore.isRTL()) return
  documentElement.dir = 'rtl'
  body.dir = 'rtl'
  body.style.direction = 'rtl'
  body.classList.add('lang-rtl', 'rtl')
}
