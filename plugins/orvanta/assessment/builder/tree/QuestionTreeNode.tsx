/*
 * Draws a question's row: the grip, the card and, in a leveled section, a level picker. The
 * current question is open for editing, the others are read-only, and a click on a card asks the
 * page to select its question. When the store marks an entry as wanted, its card scrolls into
 * view, may take the focus, and then reports back through `store.revealed`.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { createAssessmentQuestion } from '#question-types/registry/QuestionTypeRegistry.tsx'
import { AriaMenuItem } from '#ui-kit/elements/buttons/AriaMenuItem.tsx'
import { QUESTION_VIEW_MODE } from '../../model/Constants.ts'
import { ActivityLevelCombobox } from '../../views/ActivityLevelCombobox.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'
import { Grip, type RowProps } from './BuilderTree.tsx'
import { questionMenu } from './questionMenu.ts'

/**
 * The row's own handler ignores clicks that come from inside it. The card has a handler of its
 * own, and using the level picker or the grip must not select the question.
 */
export function QuestionTreeNode({ node: entry, page, ...drag }: RowProps<QuestionListEntry>) {
  return (
    // biome-ignore lint/a11y: the tree turns Enter and Space on its row into this click
    <div
      className={clsx('ab-row list-item mod-question', drag.isDragging && 'mod-dragged')}
      onClick={({ target, currentTarget }) => target === currentTarget && page.handleTreeNodeDidSelect(entry)}
    >
      <Grip {...drag} />
      <QuestionCard entry={entry} page={page} />
      <LevelPicker entry={entry} page={page} />
    </div>
  )
}

interface QuestionCardProps {
  entry: QuestionListEntry
  page: BuilderPage
}

const QuestionCard = observer(function QuestionCard({ entry, page }: QuestionCardProps) {
  const { store, selection } = page
  const { questionData, questionNumber, isCurrent, section, isWanted } = entry
  const QuestionView = createAssessmentQuestion(entry.questionType)
  const card = useRef<HTMLDivElement>(null)
  // Also runs on mount, so a card that is drawn only after the request still answers it. For a
  // second reveal of a mounted card `isWanted` has to fall in between, or the effect doesn't run
  // again.
  useEffect(() => {
    if (isWanted) reveal(card.current, () => store.revealed(entry))
  }, [isWanted, store, entry])

  // No ticked questions are passed, so this menu acts on its own entry even while others are
  // ticked.
  const menu = isCurrent ? questionMenu(page, entry) : []
  return (
    <div
      ref={card}
      className={clsx(
        'ab-row__card',
        !isCurrent && 'mod-closed',
        selection.isOn && selection.has(entry) && 'mod-ticked',
      )}
    >
      <QuestionView
        mode={isCurrent ? QUESTION_VIEW_MODE.EDIT : QUESTION_VIEW_MODE.TEACHER_READ_ONLY}
        question={{ questionData, questionNumber }}
        cardData={section.cardData}
        allowToggleEdit={!isCurrent}
        showAnswerKeys
        isLBA={store.isLBA}
        isLocalApp={page.isLocalApp}
        showFaults={entry.showFaults}
        renderAction={() =>
          menu.map(({ text, disabled, run }) => (
            <AriaMenuItem key={text} text={text} disabled={disabled} handler={run} />
          ))
        }
        onClick={() => page.handleTreeNodeDidSelect(entry)}
        onChange={(question) => store.updateQuestion(entry, question)}
        onQuestionTypeChange={({ id }) => store.changeQuestionType(entry, id)}
        onAddPassage={() => page.set({ showsPassages: true })}
      />
    </div>
  )
})

const LevelPicker = observer(function LevelPicker({ entry, page }: QuestionCardProps) {
  // The section decides whether there are levels; the level itself is kept in the question's
  // record.
  if (!entry.section.record.leveled) return null
  return (
    <ActivityLevelCombobox
      id={`level${entry.key}`}
      label={lang.assessmentBuilder.level}
      value={entry.record.level}
      onChange={(level) => page.store.setLevel(entry, level)}
    />
  )
})

/**
 * Marks the wrapper of an input, by which `reveal` finds where to put the focus.
 */
const FIELD = '.ovab-field'

/** In the next frame, when the question that was open has shrunk. Of a tall question the first fault matters most. */
function reveal(card: HTMLElement | null, onRevealed: () => void): void {
  requestAnimationFrame(() => {
    const fault = card?.querySelector('[role="alert"]')
    // The order counts: the fault is scrolled to last, so it wins when card and fault don't fit
    // into the view together. With `nearest`, what is already in view stays put.
    const show = () => {
      card?.scrollIntoView({ block: 'nearest' })
      fault?.scrollIntoView({ block: 'nearest' })
    }
    show()
    // Once more when the questions around it, drawn only now, have taken their heights.
    requestAnimationFrame(() => requestAnimationFrame(show))
    // Whoever has pressed "Question" or "Save", or Enter in the title, goes on there.
    if (document.activeElement?.matches('button, body')) {
      // Takes the field around the fault, else the first one in the card. `preventScroll` keeps
      // the focus from undoing the position that `show` has just set.
      const field = fault?.closest(FIELD) ?? card?.querySelector(FIELD)
      field?.querySelector<HTMLElement>('input, [role="textbox"]')?.focus({ preventScroll: true })
    }
    // Reported even when there is no card, so the request doesn't stay open. The second `show` is
    // still to come at this point.
    onRevealed()
  })
}
