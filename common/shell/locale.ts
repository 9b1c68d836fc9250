import { writesDayFirst } from '#foundation/locale/writesDayFirst.ts'
import { application } from './application.ts'

/** The system's language without its country. Three letters are another language than the first two: "fil" isn't Finnish. */
export function getShortLocale(systemLocale: string = application().info.locale): string {
  return systemLocale.split(/[-_]/, 1)[0]!
}

/** The language that names a translation and is passed to the web application; Chinese also needs its script. */
export function getAppLocale(systemLocale: string = application().info.locale): string {
  const short = getShortLocale(systemLocale)
  if (short !== 'zh') return short
  if (/hans|cn/i.test(systemLocale)) return 'zh-CN'
  return /hant|tw/i.test(systemLocale) ? 'zh-TW' : short
}

/** The language whose dates the teacher is used to. */
export function getDateLocale(systemLocale: string = application().info.locale): string {
  return writesDayFirst(systemLocale) ? 'en-GB' : getAppLocale(systemLocale)
}
