/*
 * Opens the screens of the product in English and then in German and Arabic, and checks that their
 * texts are filled in and fit. A screen gives a route, sometimes worked out from the school's
 * records, and a mark that doesn't depend on the language of the interface. The English reading
 * comes first, because its texts are the measure of what may be cut short in the other languages.
 * One page serves all the languages of a screen.
 */
import type { Page } from 'playwright-core'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import { expect, scenario, takePicture, type Visit } from '../support/harness.ts'
import { readTexts } from '../support/readTexts.ts'
import type { StorySchool } from '../support/StorySchool.ts'

/** Long words, and right to left. */
const LANGUAGES = ['de', 'ar']
/**
 * Matches what a failed translation leaves behind: a placeholder such as {0}, the word undefined,
 * a printed object, or a text that is nothing but a key with at least two dots. So
 * 'error.removeCard.otherUser' is caught, while 'example.com' has one dot and passes.
 */
const LEFT_UNFILLED = /\{\d\}|\bundefined\b|\[object |^[a-z]+(\.[a-zA-Z]+){2,}$/

interface Screen extends Pick<Visit, 'as' | 'screen'> {
  name: string
  /** A route, or the query that gives one. */
  route: string | ((school: StorySchool) => string)
  /** What tells in any language that the screen stands. */
  mark: string
  /** What is pressed to open its dialog. */
  opener?: string
}

/**
 * Searches the user drive by name, so the names in SCREENS must be those that the school holds
 * there.
 */
const entry = ({ db }: StorySchool, name: string) =>
  db.one<{ id: string; objectId: string; objectType: string }>(
    "SELECT id, object_id AS objectId, object_type AS objectType FROM drive_entry WHERE place = 'user_drive' AND name = ?",
    name,
  )!
/**
 * The first character is dropped because the address built below already ends in `#!/` before the
 * route.
 */
const builderOf = (name: string) => (school: StorySchool) => builderRouteOf(entry(school, name))!.slice(1)
/**
 * The query must call its column `route`, as that is the field read here.
 */
const first =
  (sql: string) =>
  ({ db }: StorySchool) =>
    db.one<{ route: string }>(sql)!.route
const MATHS = first("SELECT 'class/tree-s=' || id AS route FROM class WHERE code = 'MATH5'")
const RESPONSE = first(
  "SELECT 'myresponse/' || r.id AS route FROM assignment_response r JOIN account a ON a.id = account_id WHERE login = 'student1'",
)
const as = 'teacher'
const pupil = { as: 'student1', screen: 'phone' } as const

const SCREENS: Screen[] = [
  { name: 'sign-in', route: 'login', screen: 'phone', mark: '.ov-account-form h1' },
  { name: 'home', as, route: '', mark: 'text=Fractions' },
  { name: 'open class', as, route: '', opener: '.ov-ocm-connected-class-btn', mark: '[role=dialog]' },
  { name: 'builder', as, route: builderOf('Fractions'), mark: '.ov-card-stage .ov-card-sheet' },
  {
    name: 'presenter',
    as,
    route: (school) => `presenter/${entry(school, 'Fractions').objectId}`,
    mark: '.ov-card-stage .ov-card-sheet',
  },
  { name: 'assessment builder', as, route: builderOf('Nature and numbers'), mark: '.ov-rich-text' },
  { name: 'item bank', as, route: builderOf('Grade 5 questions'), mark: 'text=Grade 5 questions' },
  { name: 'activity builder', as, route: builderOf('Capitals'), mark: 'text=Paris' },
  {
    name: 'game',
    as,
    screen: 'phone',
    route: (school) => `activity-player/${entry(school, 'Capitals').objectId}`,
    mark: '.ov-game-stage [role=dialog][style*="translate(0px, 0px)"]',
  },
  { name: 'drive', as, route: 'drive', mark: 'text=Animals in French' },
  { name: 'class', as, route: MATHS, mark: 'text=Is a set square' },
  { name: 'planner', as, route: 'class/tree-s=CALENDAR', mark: '.ov-week__day' },
  { name: 'assignment', as, route: builderOf('Fractions in the kitchen'), mark: 'text=Pancakes for four' },
  {
    name: 'scoring',
    as,
    route: first("SELECT 'score-assignment/' || id AS route FROM assignment_tracker"),
    mark: 'text=Amara',
  },
  { name: 'rubric', as, route: builderOf('Explaining a calculation'), mark: 'text=Reasoning' },
  { name: 'course', as, route: builderOf('Numbers in autumn'), mark: 'text=Looking back' },
  { name: 'badge', as, route: builderOf('Bright idea'), mark: '[type=range]' },
  { name: 'reports', as, route: 'reports', mark: 'h2' },
  { name: 'report filters', as, route: 'reports', opener: 'h2 >> nth=0', mark: '.report-filters' },
  { name: 'marketplace', as, route: 'marketplace', mark: 'text=How steep is the line?' },
  { name: 'product', as, route: first("SELECT 'product/itemId=' || id AS route FROM product"), mark: 'main h1' },
  { name: 'account', as, route: 'edit-profile', mark: '[name=firstName]' },
  { name: 'setup', as: 'admin', route: 'setup', mark: '.ov-setup-row' },
  { name: 'entrance', route: 'roster', screen: 'phone', mark: '.ov-learner-join__code' },
  { name: 'student class', ...pupil, route: MATHS, mark: 'text=Maths 5B' },
  { name: 'student response', ...pupil, route: RESPONSE, mark: 'text=Fractions' },
]

async function open(page: Page, address: string, { opener, mark }: Screen) {
  // An address that differs only after the # would not load the document anew. Going by way of a
  // blank page makes every opening a full load.
  await page.goto('about:blank')
  await page.goto(address)
  // The opener is a selector rather than a label, so it works in every language. The mark is then
  // looked for in what it opened.
  if (opener) await page.locator(opener).click()
  // A mark may match several elements, some of them hidden. The first visible one is enough, and
  // texts are read after it has appeared.
  await page.locator(mark).filter({ visible: true }).first().waitFor()
  return readTexts(page)
}

scenario.for(SCREENS)('$name has room for its texts in other languages', async (screen, { visit, school }) => {
  // Starts on a blank page, since the address depends on the language and is built below.
  const page = await visit({ as: screen.as, screen: screen.screen, address: 'about:blank' })
  // Worked out once, so that the languages are compared on the same item.
  const route = typeof screen.route === 'string' ? screen.route : screen.route(school)
  const openIn = (language: string) => open(page, `${school.url}/orvanta/?lang=${language}#!/${route}`, screen)
  // What reads the same in English is the school's own, and a long name may be cut short.
  const english = new Set((await openIn('en-US')).map(({ text }) => text))

  // English isn't in this list, so its own texts aren't checked, only used for comparison.
  for (const language of LANGUAGES) {
    const shown = await openIn(language)
    await takePicture(page, `languages/${language} ${screen.name}`)
    // A leftover counts even if English shows it too. A cut text counts unless English has the
    // same: 'Fractions in the kitchen' may be cut in German, but a cut German label is a misfit.
    const misfits = shown.filter(({ text, isCut }) => LEFT_UNFILLED.test(text) || (isCut && !english.has(text)))
    expect
      .soft(
        misfits.map(({ text }) => text),
        language,
      )
      .toEqual([])
    // Nothing may stick out sideways: content 410 wide in a window of 390 gives 20 and fails. Like
    // the check above it is soft, so the next language is still tried.
    expect
      .soft(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth), language)
      .toBeLessThanOrEqual(0)
  }
})
