import { computed, createAtom } from 'mobx'
import { dayjs } from './dates.ts'
import { schoolNow } from './schoolTime.ts'

const MINUTE = 60_000

let timer: ReturnType<typeof setInterval> | undefined
const minutes = createAtom(
  'school clock',
  () => (timer = setInterval(() => minutes.reportChanged(), MINUTE)),
  () => clearInterval(timer),
)

/** The moment at the school for what stays on show: an observer that reads it is drawn again each minute. */
export function shownNow(): number {
  minutes.reportObserved()
  return schoolNow()
}

const day = computed(() => dayjs(shownNow()).startOf('day').valueOf())

/** When today began. An observer that reads it is drawn again after midnight, also on a page that nobody has touched. */
export const today = (): number => day.get()
