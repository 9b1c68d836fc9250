// @vitest-environment jsdom
import { beforeAll, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { root } from '#strings/root.ts'
import type { SavedReport } from '#tenant-server/contract/reports.ts'
import { REPORT_CONSTANTS, type ReportKind } from '../model/REPORT_CONSTANTS.ts'
import { allOption, settleSelection } from '../model/ReportFilters.ts'
import { toSavedReport } from '../model/savedReport.ts'
import { ReportsStore } from './ReportsStore.ts'

/**
 * The first has the shape of a class, with a title, the second that of a person, with a full name.
 */
const [MATHS, MAYA] = [
  { id: 'maths', title: 'Maths 5B' },
  { id: 'maya', fullName: 'Maya Lindqvist' },
]
/**
 * Months count from zero, so this is 22 to 28 March 2027 in local time. The end lies on a whole
 * second, as it does in saved reports.
 */
const DATES = { startDate: +new Date(2027, 2, 22), endDate: +new Date(2027, 2, 28, 23, 59, 59) }

beforeAll(() => void Object.assign(lang, root))

/**
 * Calling done() applies what the form holds, as its apply button would.
 */
function open(kind: ReportKind) {
  const store = new ReportsStore()
  store.chooseKind(kind)
  return { store, form: store.form, done: () => store.apply(store.form.toFilters()) }
}

/**
 * The cast lets a test give only the fields that matter to it.
 */
const saved = (more: Partial<SavedReport>) => ({ name: 'March', reportType: 'PLATFORM_USAGE', ...more }) as SavedReport

test('only a chosen class or course completes the form, and each excludes the other', () => {
  const { form } = open('performance')
  form.setTeacher(MAYA)
  // Typed text is not yet a choice; only an entry with an id completes the form.
  form.setSection('Maths')
  expect(form.isComplete).toBe(false)
  form.setSection(MATHS)
  form.setCourse({ id: 'course' })
  expect(form.toFilters()).toMatchObject({ section: undefined, course: { id: 'course' } })
  form.setSection(MATHS)
  expect(form.toFilters()).toMatchObject({ section: MATHS, course: undefined })
  // Typing over the chosen teacher makes the form incomplete again, although a class had been
  // chosen.
  form.setTeacher('Rav')
  expect(form.isComplete).toBe(false)
})

test('item analysis goes on with the class, usage only with the range', () => {
  const { store, form, done } = open('performance')
  form.chooseRange('LAST_WEEK')
  form.setSection(MATHS)
  done()
  // No second done() is needed: the class applied for the scores is enough to run the item
  // analysis at once.
  store.chooseKind('itemAnalysis')
  expect(store).toMatchObject({ runnable: { section: MATHS }, showSave: true })
  store.chooseKind('platformUsage')
  // Usage has to be applied anew, but store and form both keep the range.
  expect(store).toMatchObject({ runnable: undefined, showSave: false, filters: { dateRange: { name: 'LAST_WEEK' } } })
  expect(form).toMatchObject({ isComplete: false, rangeName: 'LAST_WEEK' })
})

test('a course has no item analysis', () => {
  const { store, form, done } = open('performance')
  form.setCourse({ id: 'course' })
  done()
  // The course isn't carried over, so there is nothing to run and the form waits for a class.
  store.chooseKind('itemAnalysis')
  expect([store.runnable, form.isComplete]).toEqual([undefined, false])
})

test('a press on the menu stays there while no report was chosen', () => {
  const menuAfter = (store: ReportsStore, presses: number) => {
    for (let times = 0; times < presses; times++) store.toggleMenu()
    return store.showMenu
  }
  // The new store has nothing to show behind the menu, so it stays. With a report chosen, the
  // first press opens the menu and the second closes it.
  expect([menuAfter(new ReportsStore(), 1), menuAfter(open('performance').store, 2)]).toEqual([true, false])
})

test('closing My Reports brings the menu back only while no report was chosen', () => {
  const menuAfter = (store: ReportsStore) => {
    store.toggleMyReports()
    store.toggleMyReports()
    return store.showMenu
  }
  expect([menuAfter(new ReportsStore()), menuAfter(open('performance').store)]).toEqual([true, false])
})

test('all teachers are saved as an empty list and come back as "all"; schools come back without dimension', () => {
  const { store, form } = open('platformUsage')
  const criteriaOf = (dimension: 'TEACHER' | 'SCHOOL') => {
    form.compareBy(dimension)
    return toSavedReport('March', 'platformUsage', form.toFilters()).platformUsageReportCriteria!
  }
  // The range ends on the last millisecond of a second, and saving cuts off those 999.
  expect(criteriaOf('TEACHER')).toMatchObject({ teachers: [], endDate: form.dateRange.end - 999 })
  // Comparing the keys shows that no list is written for schools, not even an empty one.
  expect(Object.keys(criteriaOf('SCHOOL'))).toEqual(['startDate', 'endDate', 'compareStartDate', 'compareEndDate'])

  store.view(saved({ platformUsageReportCriteria: { ...DATES, teachers: [] } }))
  expect(form).toMatchObject({ compareUsageBy: 'TEACHER', idList: [{ id: 'all', fullName: 'All teachers' }] })
  store.view(saved({ platformUsageReportCriteria: DATES }))
  // Without a list the form has the empty string as its dimension, and the seven days are counted
  // in days.
  expect([store.runnable?.dateRange.units, form.compareUsageBy]).toEqual([['DAY'], ''])
})

test('the range of saved scores is compared with the days before it, and an unknown kind changes nothing', () => {
  const store = new ReportsStore()
  // There are no criteria for this kind, so readSavedReport gives undefined and the store doesn't
  // even take on the name.
  store.view(saved({ reportType: 'MASTERY' as never }))
  expect(store.reportName).toBeUndefined()
  store.view(saved({ reportType: 'PERFORMANCE', performanceReportCriteria: DATES }))
  store.chooseKind('platformUsage')
  // The range has seven days, so the comparison covers the seven before it: from 15 March up to
  // the millisecond before 22 March.
  expect(store.form.comparison).toEqual({ start: +new Date(2027, 2, 15), end: DATES.startDate - 1 })
})

test('whoever loads the page again or goes back finds the report that they have left, and nobody else does', () => {
  // Each user may run every report, so that only the id makes the difference between them.
  const signIn = (id: string) => {
    const permissions = Object.values(REPORT_CONSTANTS.REPORTS).map(({ PERMISSIONS }) => PERMISSIONS)
    UserStore.user = UserSchema({ id, userType: 'STAFF', permissions })
  }
  // A new store stands for a page loaded again: it has nothing in memory of its own and is told
  // the place by goTo.
  const loadAgain = () => {
    const store = new ReportsStore()
    store.goTo('performance')
    return store
  }
  signIn('maya')
  const { store, form, done } = open('performance')
  form.chooseRange('LAST_WEEK')
  form.setSection(MATHS)
  done()
  const left = {
    runnable: { section: MATHS, dateRange: { name: 'LAST_WEEK' } },
    form: { section: MATHS, rangeName: 'LAST_WEEK' },
    showSave: true,
  }
  expect(loadAgain()).toMatchObject(left)
  // Here the same store goes to another report and back, which has to restore as much as a new
  // load does.
  store.chooseKind('platformUsage')
  store.goTo('performance')
  expect(store).toMatchObject(left)
  signIn('ravi')
  expect(loadAgain().runnable).toBeUndefined()
})

test('a class replaces "all", and "all" the classes', () => {
  const all = allOption('CLASS')
  // The last entry is the newest and decides: a class after "all" removes "all", and "all" after
  // two classes removes both.
  expect([settleSelection([all, MATHS]), settleSelection([MATHS, MAYA, all])]).toEqual([[MATHS], [all]])
})
