import type { ReactNode } from 'react'
import { I18nProvider } from 'react-aria-components'
import { formatLocale } from '#foundation/locale/formatLocale.ts'

/** Lets the controls inside speak and turn as the page does, whatever the browser's own language is. */
export function PageLocale({ children }: { children: ReactNode }) {
  return <I18nProvider locale={formatLocale()}>{children}</I18nProvider>
}
