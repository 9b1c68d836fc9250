/*
 * Shows the assessment in short: totals with a menu, a slim tree and the buttons that add to it.
 * The tree is the same `BuilderTree` as the full one but without footers, so rows can be dragged
 * here too. A click on a row goes through the page's selection and then asks the store to reveal
 * the question. The other way round, a question that becomes current scrolls its row here into
 * view.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import { ActionMenu } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import type { AssessmentMapNode } from '../store/AssessmentState.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'
import { levelNameOf } from '../store/sectionLevels.ts'
import { BuilderTree, Grip, type RowProps } from './BuilderTree.tsx'
import { countText } from './countText.ts'
import { questionMenu } from './questionMenu.ts'

interface PageProps {
  page: BuilderPage
}

/** The whole assessment in short, with what adds to it. */
export function SummaryPanel({ page }: PageProps) {
  // This component is no observer. `isLBA` and `isLocalApp` are read when it is rendered,
  // `currentSection` only at the click, and whatever has to follow the store live belongs in the
  // observers below it.
  const { store } = page
  const texts = lang.assessmentBuilder.builderSummary
  // `run` is wrapped so that nothing the button passes to its action reaches the store's methods
  // as an argument.
  const add = (text: string, icon: string, run: () => unknown, disabled = false) => (
    <Button buttonType={3} mod="stacked" {...{ text, icon, disabled }} action={() => run()} />
  )
  return (
    <aside className="ab-summary" aria-label={texts.title}>
      <Totals page={page} />
      <div className="ab-summary__tree">
        <BuilderTree page={page} label={texts.title} Row={SummaryRow} />
      </div>
      <div className="ab-summary__actions">
        {add(texts.addQuestion, 'p-icon-plus', () => store.addActivity())}
        {!store.isLBA && add(texts.addSection, 'p-icon-section', () => store.addSection())}
        {add(
          texts.importQuestions,
          'p-icon-arrow-circle-o-down',
          () => store.currentSection && page.openImport(store.currentSection),
          page.isLocalApp,
        )}
      </div>
    </aside>
  )
}

const Totals = observer(function Totals({ page }: PageProps) {
  const { store, selection } = page
  const { menuItems, counts, builderSummary } = lang.assessmentBuilder
  // The selection's methods are handed over bare, so they have to work without being called on
  // `selection`. The question's actions apply to the ticked questions if there are any, else to
  // the current one, and they are listed only while there is a current one.
  const menu = [
    { text: selection.isOn ? menuItems.endSelecting : menuItems.selectMultiple, run: selection.toggleMultiselect },
    { text: menuItems.selectAll, run: selection.selectAll },
    { text: menuItems.deselectAll, disabled: selection.questions.length === 0, run: selection.deselectAll },
    ...(store.currentQuestion ? questionMenu(page, store.currentQuestion, selection.questions) : []),
  ]
  return (
    <div className="ab-summary__totals ov-row">
      <p className="ab-summary__counts ov-grow">
        <b>{countText(store.questionCount, counts.questions)}</b>
        <span className="ov-muted">{countText(store.totalPoints, counts.points)}</span>
      </p>
      <ActionMenu label={builderSummary.options} items={menu} />
    </div>
  )
})

const SummaryRow = observer(function SummaryRow({ node: { entry }, page, ...drag }: RowProps) {
  // A section's row doesn't count as current, even when it holds the current question.
  const isCurrent = entry.nodeType === 'QUESTION' && entry.isCurrent
  const row = useRef<HTMLDivElement>(null)
  // Runs on mount too, so the current question is in view as soon as the tree is drawn. A row that
  // is already visible doesn't move.
  useEffect(() => {
    if (isCurrent) row.current?.scrollIntoView({ block: 'nearest' })
  }, [isCurrent])
  const title = titleOf(entry)
  // While nothing is being ticked, a section's row leads straight to its first question. Otherwise
  // the page handles the click first, and the question is revealed only if the page's answer is
  // truthy. While ticking, a section is passed to the page but reveals nothing.
  const handleClick = async () => {
    const { store, selection } = page
    if (entry.nodeType === 'SECTION' && !selection.isOn) store.reveal(entry.questions[0]!)
    else if ((await page.handleTreeNodeDidSelect(entry)) && entry.nodeType === 'QUESTION') store.reveal(entry)
  }
  // The checkbox only shows the state: it is read-only and out of the tab order, and a click on it
  // bubbles up to the row, whose handler does the work.
  return (
    // biome-ignore lint/a11y: the tree turns Enter and Space on its row into this click
    <div
      ref={row}
      className={clsx(
        'ab-summary-row list-item mod-slim',
        `mod-${entry.nodeType.toLowerCase()}`,
        drag.isDragging && 'mod-dragged',
      )}
      aria-current={isCurrent || undefined}
      onClick={handleClick}
    >
      {page.selection.isOn && (
        <span className="ov-check">
          <input type="checkbox" tabIndex={-1} aria-label={title} checked={page.selection.has(entry)} readOnly />
          <i />
        </span>
      )}
      {entry.nodeType === 'QUESTION' && <QuestionMarks entry={entry} />}
      <span className="ov-cut ov-grow" title={title} dir={readsFromRight(title) ? 'rtl' : 'auto'}>
        {title}
      </span>
      <Grip {...drag} />
    </div>
  )
})

/**
 * An observer of its own, so that a new number, icon or level redraws these marks and not the
 * whole row.
 */
const QuestionMarks = observer(function QuestionMarks({ entry }: { entry: QuestionListEntry }) {
  return (
    <>
      <span className="ab-summary-row__number ov-num">{entry.questionNumber}</span>
      <span className={entry.icon} aria-hidden />
      {entry.section.record.leveled && (
        <span className="difficulty-level" title={lang.assessmentBuilder.level}>
          {levelNameOf(entry.record)}
        </span>
      )}
    </>
  )
})

/**
 * The first text that isn't empty wins. A question without instructions is listed by its cloze
 * text, and one with neither as untitled.
 */
function titleOf(entry: AssessmentMapNode): string {
  if (entry.nodeType === 'SECTION') return entry.record.title || lang.assessmentBuilder.sectionHeader.untitled
  const { instructions, metadata } = entry.record
  return onOneLine(instructions) || onOneLine(metadata?.clozeText) || lang.assessmentBuilder.builderSummary.untitled
}
