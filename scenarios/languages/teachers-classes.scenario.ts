/*
 * Hands walkThrough the screens on which a teacher runs classes: class and planner, assignments
 * with their scoring and rubrics, courses, badges and reports. Most routes are worked out from the
 * school's records by name or query. The reports route also writes to the school: it adds the
 * scores that the report is to show before it gives its address.
 */
import { addDemoHistory } from '#tenant-server/src/resources/reports/demo.ts'
import { builderOf, first, MATHS, type Story, walkThrough } from '../support/walkThrough.ts'

const as = 'teacher'

walkThrough([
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
])

/** With some weeks of scores to report on. */
function openReports({ school }: Story): string {
  // The login has to exist: without its account there is no id to read and the story stops here.
  const idOf = (login: string) => school.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id
  const [teacherId, teacher2Id] = [idOf('teacher'), idOf('teacher2')]
  // The school's server fields are spread first, so the fields named below win wherever both have
  // one.
  addDemoHistory({
    ...school.server,
    now: school.now(),
    teacherId,
    teacher2Id,
    adminId: '',
    publisherId: '',
    studentIds: [],
  })
  // Returned after the history is written, so the page opens on a school that has scores.
  return 'reports'
}
