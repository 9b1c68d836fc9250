import dayjs from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat.js'
import localizedFormat from 'dayjs/plugin/localizedFormat.js'
import relativeTime from 'dayjs/plugin/relativeTime.js'

dayjs.extend(advancedFormat)
dayjs.extend(localizedFormat)
dayjs.extend(relativeTime)

export { dayjs }

/** Where the library writes dates otherwise than the language does, or than browsers do in the fields beside them. */
const AMENDMENTS: Record<string, Amendment> = {
  // The library's own pattern has signs that turn the order round.
  ar: { clock: 'h:mm A', halves: ['ص', 'م'], date: 'DD/MM/YYYY' },
  cs: { monthsOfDays: 'ledna února března dubna května června července srpna září října listopadu prosince' },
  da: { clock: 'HH.mm' },
  el: {
    halves: ['π.μ.', 'μ.μ.'],
    monthsOfDays:
      'Ιανουαρίου Φεβρουαρίου Μαρτίου Απριλίου Μαΐου Ιουνίου Ιουλίου Αυγούστου Σεπτεμβρίου Οκτωβρίου Νοεμβρίου Δεκεμβρίου',
  },
  ms: { clock: 'h:mm A', halves: ['PG', 'PTG'] },
  'zh-tw': { clock: 'Ah:mm', halves: ['上午', '下午'] },
}

interface Amendment {
  clock?: string
  /** What stands for the hours before and after noon. */
  halves?: [string, string]
  date?: string
  /** Months as they follow a day ("26. prosince"), where the library only has their names ("prosinec"). */
  monthsOfDays?: string
}

const LOCALE_DATA: Record<string, () => Promise<{ default: ILocale }>> = {
  ar: () => import('dayjs/locale/ar.js'),
  cs: () => import('dayjs/locale/cs.js'),
  da: () => import('dayjs/locale/da.js'),
  de: () => import('dayjs/locale/de.js'),
  el: () => import('dayjs/locale/el.js'),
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
  const data = (await LOCALE_DATA[id]?.())?.default
  const amendment = AMENDMENTS[id]
  if (data && amendment) dayjs.locale(amend(data, amendment), undefined, true)
  dayjs.locale(data ? id : 'en')
}

function amend(data: ILocale, { clock, halves, date, monthsOfDays }: Amendment): ILocale {
  const formats = Object.entries({ ...data.formats, ...(date && { L: date }) }).map(([name, pattern]) => [
    name,
    clock
      ? pattern.replace(/HH.mm(.ss)?/, (_, seconds) => (seconds ? clock.replace(/(.)mm/, '$&$1ss') : clock))
      : pattern,
  ])
  const ofDays = monthsOfDays?.split(' ')
  const months = (day: dayjs.Dayjs, format: string) => (/D\.? MMMM/.test(format) ? ofDays : data.months)![day.month()]
  return {
    ...data,
    formats: Object.fromEntries(formats),
    ...(halves && { meridiem: (hour: number) => halves[hour < 12 ? 0 : 1] }),
    // The library's types know only lists of months.
    ...(ofDays && { months: months as unknown as string[] }),
  }
}
