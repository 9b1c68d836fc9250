/*
 * Hands walkThrough one long list of screens, from sign-in through the builders, classes and
 * reports to the school's setup. An entry joins a route, a mark that shows the screen to be there,
 * and views with the labels that lead to them in order. Routes are plain text where the address is
 * fixed, and functions of the story where an id has to come from the school. The reports entry
 * does more than look up: its function adds scores to the school before it returns the route.
 */
import { addDemoHistory } from '#tenant-server/src/resources/reports/demo.ts'
import { builderOf, entry, first, MATHS, type Story, walkThrough } from '../support/walkThrough.ts'

/**
 * Picked up by the shorthand `as` below. The sign-in entry must stay without it, as a visitor who
 * is signed in already has no use for that form.
 */
const as = 'teacher'

walkThrough([
  { name: 'sign-in', sizes: ['phone'], route: 'login', mark: '.ov-account-form h1' },
  {
    name: 'home',
    as,
    route: '',
    mark: 'text=Fractions',
    views: { user: ['Maya Lindqvist'], help: ['Help'], 'open class': ['Connected class'] },
  },
  {
    name: 'builder',
    as,
    route: builderOf('Fractions'),
    mark: '.ov-card-stage .ov-card-sheet',
    views: {
      menu: ['Open menu'],
      properties: ['Open menu', 'Lesson Properties'],
      theme: ['Open menu', 'Theme'],
      toolbox: ['Toolbox'],
      insert: ['Insert'],
      share: ['Share'],
    },
  },
  {
    name: 'presenter',
    as,
    // The presenter's address takes the entry's objectId, not the id of the drive entry that
    // points to it.
    route: ({ school }) => `presenter/${entry(school, 'Fractions').objectId}`,
    mark: '.session-code',
    views: { menu: ['Menu'], polls: ['Poll'], send: ['Send'] },
  },
  {
    name: 'assessment builder',
    as,
    route: builderOf('Nature and numbers'),
    mark: '.ov-rich-text',
    views: { menu: ['Open menu'], types: ['Question type'], import: ['Import'] },
  },
  {
    name: 'item bank',
    as,
    route: builderOf('Grade 5 questions'),
    mark: 'text=Grade 5 questions',
    views: { 'quick add': ['Quick add'], search: ['Search'] },
  },
  {
    name: 'activity builder',
    as,
    route: builderOf('Capitals'),
    mark: 'text=Paris',
    views: { menu: ['Open menu'], kinds: ['Change Activity'] },
  },
  {
    name: 'game',
    as,
    sizes: ['laptop', 'phone'],
    // The mark below wants a dialog whose inline style holds translate(0px, 0px), so a dialog that
    // still stands displaced doesn't count as the game being ready.
    route: ({ school }) => `activity-player/${entry(school, 'Capitals').objectId}`,
    mark: '.ov-game-stage [role=dialog][style*="translate(0px, 0px)"]',
  },
  {
    name: 'drive',
    as,
    route: 'drive',
    mark: 'text=Animals in French',
    views: { new: ['New'], filter: ['Filter'], details: ['Fractions'], actions: ['More options'] },
  },
  {
    name: 'class',
    as,
    route: MATHS,
    mark: 'text=Is a set square',
    views: { roster: ['Roster'], assignments: ['Assignments'], form: ['New class'] },
  },
  {
    name: 'planner',
    as,
    route: 'class/tree-s=CALENDAR',
    mark: '.ov-week__day',
    views: { event: ['.ov-week__day button'] },
  },
  {
    name: 'assignment',
    as,
    route: builderOf('Fractions in the kitchen'),
    mark: 'text=Pancakes for four',
    views: { add: ['Add'], rubric: ['Rubric'], deliver: ['Deliver'] },
  },
  {
    name: 'scoring',
    as,
    route: first("SELECT 'score-assignment/' || id AS route FROM assignment_tracker"),
    mark: 'text=Amara',
    views: { student: ['Chloe Tanaka'] },
  },
  {
    name: 'rubric',
    as,
    route: builderOf('Explaining a calculation'),
    mark: 'text=Reasoning',
    views: { properties: ['Properties'] },
  },
  { name: 'course', as, route: builderOf('Numbers in autumn'), mark: 'text=Looking back' },
  { name: 'badge', as, route: builderOf('Bright idea'), mark: '[type=range]', views: { image: ['Image'] } },
  {
    name: 'reports',
    as,
    route: openReports,
    mark: 'h2',
    views: { filters: ['Run report'], report: ['Today', 'Last 30 days', 'Maths 5B', 'Done'] },
  },
  { name: 'marketplace', as, route: 'marketplace', mark: 'text=How steep is the line?' },
  {
    name: 'product',
    as,
    route: first("SELECT 'product/itemId=' || id AS route FROM product WHERE name LIKE 'Fractions%'"),
    mark: 'main h1',
    views: { review: ['Write a review'] },
  },
  {
    name: 'account',
    as,
    route: 'edit-profile',
    mark: '[name=firstName]',
    views: { school: ['School and classroom'], password: ['Password'], notifications: ['Notifications'] },
  },
  {
    name: 'setup',
    as: 'admin',
    route: 'setup',
    mark: '.ov-setup-row',
    views: { new: ['New'], roles: ['Roles'], providers: ['Sign-in providers'] },
  },
])

/** With some weeks of scores to report on. */
function openReports({ school }: Story): string {
  // Ids are looked up by login because they aren't known beforehand. A login without an account
  // stops the story here.
  const idOf = (login: string) => school.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id
  // Both teachers are needed, as the history takes an id for each of them.
  const [teacherId, teacher2Id] = [idOf('teacher'), idOf('teacher2')]
  // The server's fields are spread first, so those named below win over any of the same name. The
  // time is the school's own, which keeps the scores in step with a report over its last 30 days.
  addDemoHistory({
    ...school.server,
    now: school.now(),
    teacherId,
    teacher2Id,
    adminId: '',
    publisherId: '',
    studentIds: [],
  })
  // The route comes last: by the time the page is opened, the scores are in the school.
  return 'reports'
}
