/*
 * Reads the performance, item and usage reports in the browser, against a school that has been
 * given a week of known data. `openReports` sets the clocks, signs somebody in and returns the
 * helpers of the reports page. The teacher's story is one long path in which the saved report is
 * opened again after a restart; the administrator's compares two weeks and changes the grouping
 * and the filters. Both depend on exact figures, so a change in the test data changes the
 * expectations.
 */
import { addWeekInMarch, TIME_ZONE, TODAY } from '#tenant-server/src/resources/reports/testReports.ts'
import { expect, scenario } from '../support/harness.ts'
import { reportsOf } from '../support/reportsPage.ts'

/**
 * `week` runs once for the file. `openReports` names it without using its value, because a fixture
 * is set up only when something asks for it.
 */
const story = scenario
  .extend('week', { scope: 'file' }, async ({ school }) => {
    addWeekInMarch(school.db)
    await school.keep()
  })
  .extend('openReports', ({ school, visit, week: _ }) => async (as: 'teacher' | 'admin', now = TODAY) => {
    // Server and page get the same moment, so that both mean the same days by a range such as the
    // last 30. The page's date stands still while its timers go on.
    school.setClock(now)
    const page = await visit({ as, route: 'reports', timeZone: TIME_ZONE })
    await page.clock.setFixedTime(now)
    return reportsOf(page)
  })

/**
 * The first figure is the average of the two that follow. A zero counts, so Dana Haddad's 0% and
 * 75% give 37%; a missing score does not, so Chloe Tanaka keeps 50%.
 */
const SCORES = [
  'Ben Castillo 59% 50% 69%',
  'Dana Haddad 37% 0% 75%',
  'Amara Novak 92% 100% 85%',
  'Elias Sorensen No score No score No score',
  'Chloe Tanaka 50% 50% No score',
]

story(
  'a teacher reads a class, its course and its quiz, and finds the saved report again',
  async ({ openReports, school, tolerate }) => {
    const { page, button, choose, run, search, typeRange, rowsOf, pie, look } = await openReports('teacher')
    await button('Run report').first().waitFor()
    await look('menu')
    await run('Performance')
    expect(await button('Done').isDisabled()).toBe(true)
    await button(/^Maths 5B/).click()
    await button('Done').click()
    await look('empty')
    await button('Show the last 30 days').click()
    await expect.poll(() => rowsOf('Scores')).toEqual(SCORES)
    await button('Filters').click()
    await choose('Date range', 'Custom range')
    // Month and day are typed without a separator: '0322' is March 22, as the text awaited below
    // confirms.
    await typeRange('Date range', '0322', '0328')
    await look('filters')
    await button('Done').click()
    await page.getByText('March 22, 2027 - March 28, 2027').waitFor()
    await expect.poll(() => rowsOf('Scores')).toEqual(SCORES)
    await expect.poll(pie).toEqual(['25%', '75%'])
    await page.getByRole('row', { name: 'Chloe Tanaka' }).getByText('To Score').first().waitFor()
    await look('class')

    await button('Columns').click()
    await page.getByRole('dialog').getByText('Quiz').click()
    await page.keyboard.press('Escape')
    // Four students had an average, so one of them was 25%. Without the quiz three are left, and
    // one is 33%.
    await expect.poll(pie).toEqual(['33%', '67%'])
    await button('Average').click()
    // Names have two words, so the third word is the average. Students without a score show 'No'
    // and come last.
    expect((await rowsOf('Scores')).map((row) => row.split(' ')[2])).toEqual(['69%', '75%', '85%', 'No', 'No'])

    await button('Save').click()
    await page.getByLabel('Name').fill('Week 12')
    tolerate(/ReportsStore -> save|saveFilters/)
    // Just the first request fails; the second Save reaches the server. The dialog has to stay
    // open with its name for that.
    await page.route('**/report/saveFilters', (route) => route.fulfill({ status: 500, body: '{}' }), { times: 1 })
    await page.keyboard.press('Enter')
    await page.getByText('The report could not be saved.').waitFor()
    await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
    await page.getByText('Saved as “Week 12”').waitFor()

    await button('Filters').click()
    await search(page.getByRole('combobox', { name: 'Course' }), 'math', 'Mathematics 5')
    await button('Done').click()
    await expect.poll(() => rowsOf('Scores')).toEqual(['Maths 5B 63% 50% 76%', 'Maths 5C 100% 100% No score'])
    await button('Maths 5B').click()
    // The class opens in place: its own row comes first, then its five students.
    await expect.poll(async () => (await rowsOf('Scores')).slice(1, 6)).toEqual(SCORES)

    // After a restart and a reload, the report must come from what the school has stored.
    await school.restart()
    await page.reload()
    await button('My Reports').click()
    await button('View').waitFor()
    await look('saved')
    await button('View').click()
    // The first list is back: the hidden quiz column, the sorting and the later course filter are
    // not part of the saved report.
    await expect.poll(() => rowsOf('Scores')).toEqual(SCORES)
    // A report has its own entry in the browser's history, so back and forward must lead out of it
    // and in again.
    await page.goBack()
    await button('View').waitFor()
    await page.goForward()
    await expect.poll(() => rowsOf('Scores')).toEqual(SCORES)

    await button('All reports').click()
    await run('Item analysis')
    await button(/^Quiz/).click()
    await button(/^2 /).click()
    const question = page.getByRole('region', { name: 'Question 2' })
    // Label, mark, count and share run together: 'TrueCorrect250%' is True, Correct, 2 and 50%.
    // The missing answer counts among the four.
    await expect
      .poll(() => question.getByRole('listitem').allTextContents())
      .toEqual(['TrueCorrect250%', 'False125%', 'No answer125%'])
    expect(await question.locator('.ov-question-analysis__figure').allTextContents()).toEqual(['0.5', '1'])
    await look('question')
    await button(/^3 /).click()
    await page.getByText('This question has no correct answer').waitFor()

    await button('My Reports').click()
    await button('Delete').click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    await page.getByText('No saved reports yet').waitFor()
  },
)

story('an administrator compares sessions by teacher and by class', async ({ openReports }) => {
  const { page, button, choose, run, search, typeRange, rowsOf, look } = await openReports(
    'admin',
    Date.UTC(2027, 4, 10),
  )
  const filters = page.locator('.report-filters')
  const sessions = () => button(/^Sessions/).textContent()
  // Takes the last word of each row, the number of sessions. The seven days from March 22 to 28
  // add up to the 3 in the heading.
  const counts = async () => (await rowsOf('Sessions')).map((row) => row.split(' ').at(-1)).join(' ')
  const compareBy = (kind: string) => filters.locator('.ov-check').getByText(kind).click()
  await run('Usage')
  await choose('Date range', 'Custom range')
  await typeRange('Date range', '0322', '0328')
  await typeRange('Compared with', '0315', '0321')
  await compareBy('Teachers')
  await search(filters.getByRole('combobox', { name: 'Teachers' }), 'lind', 'Maya Lindqvist')
  await button('Done').click()
  // Three sessions after four in the week before is down 25%; the two of the chosen kind further
  // down are down 50%.
  await expect.poll(sessions).toBe('Sessions3Down25%')
  expect(await counts()).toBe('1 0 1 0 0 0 1')
  await expect.poll(() => rowsOf('Classes')).toEqual(['Maths 5B 2'])

  await button('Filters').click()
  await compareBy('Classes')
  await page.locator('.ov-report-chart svg').first().waitFor()
  await look('usage')
  await button('Done').click()
  await expect.poll(sessions).toBe('Sessions2Down50%')

  await button('Filters').click()
  await typeRange('Date range', '0328')
  await button('Done').click()
  await expect.poll(() => rowsOf('Sessions')).toHaveLength(23)

  await button('Filters').click()
  await typeRange('Date range', '0101', '0430')
  // The search is lenient: 'math5' finds 'Maths 5B' although that is not a literal part of the
  // name.
  await search(filters.getByRole('combobox', { name: 'Classes' }), 'math5', 'Maths 5B')
  await search(filters.getByRole('combobox', { name: 'Classes' }), '5c', 'Maths 5C')
  await button('Done').click()
  await button('Month').click()
  await expect
    .poll(async () => (await rowsOf('Sessions')).map((row) => row.split(' ')[0]))
    .toEqual(['January', 'February', 'March', 'April'])
  await page.getByText('2 Classes').waitFor()

  await button('Filters').click()
  // Choosing all classes must take the two single choices away.
  await search(filters.getByRole('combobox', { name: 'Classes' }), 'All', 'All classes')
  expect(await filters.getByText('Maths 5B').count()).toBe(0)
})
