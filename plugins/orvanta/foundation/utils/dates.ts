import dayjs from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat.js'
import localizedFormat from 'dayjs/plugin/localizedFormat.js'
import relativeTime from 'dayjs/plugin/relativeTime.js'

dayjs.extend(advancedFormat)
dayjs.extend(localizedFormat)
dayjs.extend(relativeTime)

export { dayjs }

/** Months as they follow a day ("26. prosince"), where the library's data only has their names ("prosinec"). */
const MONTHS_OF_DAYS = {
  cs: 'ledna února března dubna května června července srpna září října listopadu prosince',
  el: 'Ιανουαρίου Φεβρουαρίου Μαρτίου Απριλίου Μαΐου Ιουνίου Ιουλίου Αυγούστου Σεπτεμβρίου Οκτωβρίου Νοεμβρίου Δεκεμβρίου',
}

const LOCALE_DATA: Record<string, () => Promise<unknown>> = {
  ar: () => import('dayjs/locale/ar.js'),
  cs: async () => complete((await import('dayjs/locale/cs.js')).default, MONTHS_OF_DAYS.cs),
  da: () => import('dayjs/locale/da.js'),
  de: () => import('dayjs/locale/de.js'),
  el: async () => {
    const meridiem = (hour: number) => (hour < 12 ? 'π.μ.' : 'μ.μ.')
    complete((await import('dayjs/locale/el.js')).default, MONTHS_OF_DAYS.el, { meridiem })
  },
  'en-gb': () => import('dayjs/locale/en-gb.js'),
  es: () => import('dayjs/locale/es.js'),
  fi: () => import('dayjs/locale/fi.js'),
  fr: () => import('dayjs/locale/fr.js'),
  hu: () => import('dayjs/locale/hu.js'),
  id: () => import('dayjs/locale/id.js'),
  it: () => import('dayjs/locale/it.js'),
  ja: () => import('dayjs/locale/ja.js'),
  kk: () => import('dayjs/locale/kk.js'),
  lt: () => import('dayjs/locale/lt.js'),
  lv: () => import('dayjs/locale/lv.js'),
  ms: () => import('dayjs/locale/ms.js'),
  nb: () => import('dayjs/locale/nb.js'),
  nl: () => import('dayjs/locale/nl.js'),
  pl: () => import('dayjs/locale/pl.js'),
  pt: () => import('dayjs/locale/pt.js'),
  ru: () => import('dayjs/locale/ru.js'),
  sv: () => import('dayjs/locale/sv.js'),
  th: () => import('dayjs/locale/th.js'),
  tr: () => import('dayjs/locale/tr.js'),
  vi: () => import('dayjs/locale/vi.js'),
  'zh-cn': () => import('dayjs/locale/zh-cn.js'),
  'zh-tw': () => import('dayjs/locale/zh-tw.js'),
}

/** Writes dates as a language does from now on; a language without data gets US English. */
export async function setDateLocale(languageId: string): Promise<void> {
  const id = languageId.toLowerCase()
  const load = LOCALE_DATA[id]
  await load?.()
  dayjs.locale(load ? id : 'en')
}

function complete(data: ILocale, monthsOfDays: string, more?: object): void {
  const ofDays = monthsOfDays.split(' ')
  const months = (date: dayjs.Dayjs, format: string) => (/D\.? MMMM/.test(format) ? ofDays : data.months!)[date.month()]
  // The library's types know only lists of months.
  dayjs.locale({ ...data, ...more, months: months as unknown as string[] }, undefined, true)
}
