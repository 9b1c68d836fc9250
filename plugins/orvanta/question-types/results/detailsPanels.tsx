/*
 * Shows one panel at a time, chosen from the store's state, and lets a teacher read and score
 * answers there. `ResultsDetails` turns the selected ids into a student and a question's place and
 * passes these on, and the panels for a student and for a question both build on `Panel`,
 * `QuestionWithKey` and `ResponseDetails`. Responses have no lookup by id here: `responses[n]` has
 * to belong to `activities[n]`. Closing a panel changes the store, which makes the observer choose
 * again.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type ReactNode, useEffect } from 'react'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ResultQuestion, StudentResult } from '#tenant-server/contract/assessmentEngine.ts'
import { usePanelFocus } from '#ui-kit/focus/takeFocus.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { CloseButton } from '#ui-kit/modals/CloseButton.tsx'
import { AnswerLines } from '../player/feedback/AnswerLines.tsx'
import { toOptionLines, toPartKeyLines } from '../player/feedback/toLines.ts'
import { QuestionText } from '../registry/QuestionText.tsx'
import { answerFormOf } from '../rules/answerFormOf.ts'
import { replaceBlanks } from '../rules/blanks.ts'
import { keyOptions } from '../rules/keyOptions.ts'
import { toStudentQuestion } from '../rules/toStudentQuestion.ts'
import { statusOf } from './QuestionResultModel.ts'
import { type CellStatus, RESULTS_GRID_CONSTANTS, STATUS_ICONS } from './RESULTS_GRID_CONSTANTS.ts'
import { ResponseDetails, StatusLabel } from './ResponseDetails.tsx'
import type { ResultsStore } from './ResultsStore.ts'

const { STATUS_CLASS_MAP } = RESULTS_GRID_CONSTANTS
/**
 * Kept outside the component so that its identity stays the same between renders; the module is
 * loaded when it is first called.
 */
const loadGroupingView = () => import('./ResultsGroupingView.tsx')

/** The panel beside the grid: a new grouping, the legend, or the details of what is selected. */
export const ResultsDetails = observer(function ResultsDetails({ store }: { store: ResultsStore }) {
  const { selected, students, showLegend, grouping } = store
  const student = students.find(({ id }) => id === selected?.studentId)
  // Stays -1 while nothing is loaded, when no question is selected, or when the selected one is
  // gone. With a student, -1 means all questions; without one, no panel.
  const index = store.entity?.activities.findIndex(({ id }) => id === selected?.questionId) ?? -1
  // The order of these checks is the precedence: a new grouping covers the legend, and the legend
  // covers a selection, which shows again once they are closed.
  if (grouping) {
    const config = { ...grouping, isNew: true, studentsCount: grouping.students.length }
    return (
      <Panel
        isForm
        title={lang.assessment.resultsViewer.toolbar.grouping}
        onClose={() => store.set({ grouping: undefined })}
      >
        <LegacyViewRenderer load={loadGroupingView} config={config} />
      </Panel>
    )
  }
  if (showLegend) return <ResultsLegendPanel onClose={() => store.toggle('showLegend')} />
  // The key changes with student and question, so another selection mounts a new panel and the
  // focus is set anew. Without it, the effect in `Panel` would not run again for the next answer.
  if (student) return <StudentResultDetailsPanel key={`${student.id}/${index}`} {...{ store, student, index }} />
  return index < 0 ? null : <QuestionResultDetailsPanel key={index} {...{ store, index }} />
})

interface PanelProps {
  title: string
  /** It asks itself before Escape closes it. */
  isForm?: boolean
  /** All answers of one student: they are printed in place of the grid. */
  isStudent?: boolean
  /**
   * Has to change the store so that the panel is no longer chosen; `Panel` doesn't hide itself.
   */
  onClose: () => unknown
  children: ReactNode
}

function Panel({ title, isForm, isStudent, onClose, children }: PanelProps) {
  const panel = usePanelFocus<HTMLElement>(true)
  // Runs after mounting: it looks for the first status label marked as SCORABLE, goes up to its
  // section and focuses the first input there. If any of these is missing, the focus stays where
  // it was.
  useEffect(() => {
    const waiting = panel.current?.querySelector(`.${STATUS_CLASS_MAP.SCORABLE}`)?.closest('section')
    // Its score is typed at once.
    waiting?.querySelector('input')?.focus()
  }, [panel])
  // Key presses bubble up from the fields inside, so Escape closes the panel from there too,
  // except in a form.
  const handleKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && !isForm && onClose()
  return (
    <aside
      ref={panel}
      className={clsx('ov-results__panel', isStudent && 'mod-student')}
      aria-label={title}
      tabIndex={-1}
      onKeyDown={handleKeyDown}
    >
      <div className="ov-results__panel-head">
        <h2 className="ov-cut" data-print-name>
          {title}
        </h2>
        <CloseButton onClose={onClose} />
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll it */}
      <div className="ov-results__panel-body" tabIndex={0}>
        {children}
      </div>
    </aside>
  )
}

/**
 * Lists the statuses from the keys of `STATUS_ICONS`, so a status added there appears here without
 * a change.
 */
function ResultsLegendPanel({ onClose }: { onClose: () => unknown }) {
  const texts = lang.assessment.resultsViewer
  return (
    <Panel title={texts.detailViews.legendsPanel.headerTxt} onClose={onClose}>
      {(Object.keys(STATUS_ICONS) as CellStatus[]).map((status) => (
        <StatusLabel key={status} status={status} />
      ))}
      <p>{texts.detailViews.legendsPanel.attempts}</p>
      <p>
        <span className="p-icon-warning" aria-hidden="true" /> {texts.struggling}
      </p>
      <p className="ov-results__student">
        <span className="p-icon-check-circle" aria-hidden="true" /> {texts.finished}
      </p>
    </Panel>
  )
}

interface DetailsProps {
  store: ResultsStore
  /** The question's place; below 0 for all of them. */
  index: number
}

const StudentResultDetailsPanel = observer(function StudentResultDetailsPanel({
  store,
  student,
  index,
}: DetailsProps & { student: StudentResult }) {
  // A student is found only in loaded results, so `entity` is expected to be there.
  const { activities } = store.entity!
  const texts = lang.assessment.resultsViewer
  // For three questions and an index of -1 this is [0, 1, 2]; for an index of 1 it is [1].
  const places = index < 0 ? [...activities.keys()] : [index]
  // A total of 0 is shown, as the check below is for null and not for a falsy value.
  return (
    <Panel title={store.nameOf(student)} isStudent={index < 0} onClose={() => store.select()}>
      {student.hasStarted && student.totalScore !== null && (
        <p className="ov-muted">
          {labelled(texts.total, stringFormat(texts.points, student.totalScore, store.maximum))}
        </p>
      )}
      {places.map((place) => {
        const title = stringFormat(texts.question, place + 1)
        return (
          <section key={place} aria-label={title}>
            <h3>{title}</h3>
            <QuestionWithKey question={activities[place]!} />
            <ResponseDetails store={store} question={activities[place]!} response={student.responses[place]!} />
          </section>
        )
      })}
    </Panel>
  )
})

const QuestionResultDetailsPanel = observer(function QuestionResultDetailsPanel({ store, index }: DetailsProps) {
  const question = store.entity!.activities[index]!
  // An answer scored by hand stays in the list. If just SCORABLE counted, its section would vanish
  // from under the teacher as soon as the score changed its status.
  const isToScore = ({ responses }: StudentResult) =>
    responses[index]!.scoreStatus === 'MANUALLY_SCORED' || statusOf(responses[index]!) === 'SCORABLE'
  const toScore = store.scoringOnly ? store.students.filter(isToScore) : []
  // When no answer passes the filter, the panel shows all students rather than staying empty.
  const students = toScore.length > 0 ? toScore : store.students
  return (
    <Panel title={stringFormat(lang.assessment.resultsViewer.question, index + 1)} onClose={() => store.select()}>
      <QuestionWithKey question={question} />
      {students.map((student) => (
        <section key={student.id} aria-label={store.nameOf(student)}>
          <h3>{store.nameOf(student)}</h3>
          <ResponseDetails response={student.responses[index]!} {...{ store, question }} />
        </section>
      ))}
    </Panel>
  )
})

/**
 * Takes the text from the student's form of the question, but the expected answers from the
 * question itself.
 */
function QuestionWithKey({ question }: { question: ResultQuestion }) {
  const { instructions = '', metadata } = toStudentQuestion(question, question.id)
  // Places count from 0 and are shown from 1, so the blank at index 2 becomes a bold (3).
  const numbered = replaceBlanks(instructions, ({ index = 0 }) => `<b>(${index + 1})</b>`)
  // A question in parts has a key for each row or slot; all other forms are read as one list of
  // options. Where that gives no lines, the block with the expected answers is left out.
  const key =
    answerFormOf(question) === 'parts'
      ? toPartKeyLines(question, (part) => keyOptions(question, part))
      : toOptionLines(question, keyOptions(question))
  return (
    <>
      <QuestionText question={{ instructions: numbered, metadata }} />
      {key.length > 0 && (
        <div className="ov-results__key">
          <span className="ov-muted">{lang.activitylib.labels.expectedAnswers}</span>
          <AnswerLines lines={key} />
        </div>
      )}
    </>
  )
}
