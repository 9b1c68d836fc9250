/*
 * Draws the cards that list delivered assessments and assignments, for one class or for all of a
 * teacher's. Each list loads its items with useLoaded and hands the answer to StatusCard together
 * with a function that renders one row. The wording and the counts of a row come from the describe
 * functions, so that the components here only lay them out. The rows share RowHead; below it an
 * assessment shows a results bar, and an assignment its cells.
 */
import clsx from 'clsx'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import './status.css'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { type Loaded, useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { shownNow } from '#foundation/utils/schoolClock.ts'
import type { AssessmentStatus, AssignmentStatus, DeliveredAssessment } from '#tenant-server/contract/classes.ts'
import { goBackToAssessment } from '../delivered/goBackToAssessment.ts'
import { ClassService } from '../services/ClassService.ts'
import { Awaited, TitledCard } from '../shell/blocks.tsx'
import { describeAssessment, describeAssignment, describeDueDate } from './describeStatus.ts'
import { ResultsBar } from './ResultsBar.tsx'

/** Without a class a list covers all of the teacher's, and each row names its own. */
interface StatusListProps {
  classId?: string
}

export function AssessmentStatusList({ classId }: StatusListProps) {
  // The class is the key of the load as well as its argument, so the two have to change together.
  const answer = useLoaded(classId ?? '', () => ClassService.getAssessmentStatusList('5', classId))
  const renderRow = (item: AssessmentStatus) => {
    // The bar and the count of waiting responses have places of their own in the row. What is left
    // in labels goes into the line under the title.
    const { resultsBar, responsesToScore, ...labels } = describeAssessment(item)
    // The hour tells the runs of one day apart.
    const hour = DateFormatter.format(item.deliveredDate, 'HOUR')
    const delivered = `${labels.deliveredDateLbl} ${labels.deliveredDateReadable} ${hour}`
    return (
      <AssessmentLink key={item.assessmentToken} item={item}>
        <RowHead
          title={item.assessmentName}
          meta={joinMeta(!classId && item.sectionName, delivered, labels.takingAndDeliveredLbl)}
        >
          {item.isRunning && <RunningTag />}
          {item.numToBeManuallyScored > 0 && <span className="ov-tag warning">{responsesToScore}</span>}
        </RowHead>
        <ResultsBar bar={resultsBar} />
      </AssessmentLink>
    )
  }
  return <StatusCard texts={lang.class.teacher.dashboard.assessmentStatusList} answer={answer} renderRow={renderRow} />
}

export const AssignmentStatusList = observer(function AssignmentStatusList({ classId }: StatusListProps) {
  // With a class the request names it and passes false for the state; without one it passes false
  // for the class and asks for 'OPENED' assignments. The two arguments switch together.
  const answer = useLoaded(classId ?? '', () =>
    ClassService.getAssignmentStatusList(classId ?? false, classId ? false : 'OPENED', 0, 3, 'ASC', 'completedOn'),
  )
  // Read once for the whole list, so that all rows of one rendering are measured against the same
  // moment.
  const now = shownNow()
  const renderRow = (item: AssignmentStatus) => {
    const { overdue, cells, countLabel, scoring } = describeAssignment(item, now)
    // The scoring text is only added where the assignment can't be scored. For the others it would
    // repeat the number that the "to score" cell shows already.
    const meta = joinMeta(
      !classId && item.sectionName,
      describeDueDate(item, true),
      countLabel,
      !item.scorable && scoring,
    )
    return (
      <a key={item.id} className="list-item ov-status-row" href={`#!/score-assignment/${item.id}`}>
        <RowHead title={item.title} meta={meta}>
          {overdue && <span className="ov-tag danger">{lang.class.assignments.overdue}</span>}
        </RowHead>
        <StatusCells cells={cells} />
      </a>
    )
  }
  return <StatusCard texts={lang.class.teacher.dashboard.assignmentStatusList} answer={answer} renderRow={renderRow} />
})

/**
 * textClass serves as the key too, so the cells of one row need different classes.
 * describeAssignment keeps to that: a past date turns the third into 'in-progress inactive' and
 * the last into 'not-turned-in'. A count of 0 is still shown, but marked with mod-none.
 */
export function StatusCells({ cells }: Pick<ReturnType<typeof describeAssignment>, 'cells'>) {
  return (
    <span className="ov-status-cells ov-buttons">
      {cells.map(({ textClass, count, textLbl }) => (
        <span key={textClass} className={clsx(textClass, count === 0 && 'mod-none')}>
          <b className="ov-num">{count}</b> <small>{textLbl}</small>
        </span>
      ))}
    </span>
  )
}

/** To its results, or back to it while it runs. */
export function AssessmentLink({ item, children }: { item: DeliveredAssessment; children: ReactNode }) {
  const { assessmentToken, isRunning } = item
  return (
    <a
      className="list-item ov-status-row"
      href={`#!/resultsviewer/${assessmentToken}`}
      onClick={(event) => {
        // An ended assessment leaves the click to the link, which opens the results. For a running
        // one the default has to be stopped first, or the address would change to the results
        // while goBackToAssessment is at work.
        if (!isRunning) return
        event.preventDefault()
        void goBackToAssessment(assessmentToken)
      }}
    >
      {children}
    </a>
  )
}

export const RunningTag = () => <span className="ov-tag success">{lang.classSession.running.tag}</span>

/**
 * The title is text that people have typed, in whatever script; bdi keeps its direction from
 * disturbing the text around it. The children are the tags, which stand beside the title and the
 * meta line.
 */
export function RowHead({ title, meta, children }: { title: string; meta: string; children?: ReactNode }) {
  return (
    <span className="ov-status-row__head">
      <span className="ov-class-row">
        <bdi className="ov-cut">{title}</bdi>
        <small>{meta}</small>
      </span>
      {children}
    </span>
  )
}

interface StatusCardProps<Item> {
  texts: { header: string; empty: string }
  answer: Loaded<Item[]>
  /**
   * Has to put the key on the element that it returns, as StatusCard maps the items straight
   * through it.
   */
  renderRow: (item: Item) => ReactNode
}

function StatusCard<Item>({ texts, answer, renderRow }: StatusCardProps<Item>) {
  // Only used once the items are there and number 0, so that a list that is still loading doesn't
  // claim to be empty.
  const empty = (
    <>
      <p className="ov-class-note">{texts.empty}</p>
      <a className="list-item mod-slim ov-class-link" href="#!/drive">
        {lang.class.teacher.dashboard.recent.goToDrive}
      </a>
    </>
  )
  return (
    <TitledCard title={texts.header} className="mod-rows">
      <Awaited answer={answer}>{(items) => (items.length > 0 ? items.map(renderRow) : empty)}</Awaited>
    </TitledCard>
  )
}
