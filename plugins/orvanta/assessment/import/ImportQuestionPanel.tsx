/*
 * Loads the questions of the chosen source and lets them be filtered by type and chosen. The
 * choice isn't kept here: it comes from the modal, and each change goes back through `onChoose` as
 * a whole new choice. Only the filter is local. It is lost when the modal's `key` changes with the
 * source, while the choice made there survives.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { RowWindow } from '#ui-kit/elements/lists/RowWindow.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta, OFFERED_METAS } from '../model/QuestionTypes.ts'
import { ActivityController, type RandomDraw } from '../services/ActivityController.ts'
import { type Choice, chosenIn, toggleQuestion } from './Choice.ts'
import { ImportQuestionItem } from './ImportQuestionItem.tsx'
import { WaysToChoose } from './WaysToChoose.tsx'

interface ChoosingProps {
  choice: Choice
  onChoose: (choice: Choice) => void
}

export interface ImportQuestionPanelProps extends ChoosingProps {
  source?: Omit<RandomDraw, 'count'>
}

/** The questions of the chosen source. */
export function ImportQuestionPanel({ source, ...choosing }: ImportQuestionPanelProps) {
  const texts = lang.assessmentImport.questionPanel
  const load = () => source && ActivityController.findBySource(source)
  // The source is turned into text because the modal makes a new object at each selection; equal
  // sources then give an equal key.
  const { value, hasFailed, reload } = useLoaded(source && JSON.stringify(source), load)

  // The order matters. Without a source nothing is loaded, and after a failure there may be no
  // value, so asking for the value first would leave the spinner turning in both cases.
  const content = () => {
    if (!source) return <EmptyState {...texts.noSource} />
    if (hasFailed) return <ListFailure title={texts.loadFailed.title} onRetry={reload} />
    if (!value) return <LoadingSpinner />
    return value.data.length > 0 ? <Questions all={value.data} {...choosing} /> : <EmptyState {...texts.emptyState} />
  }
  return (
    <section className="ab-import__questions" aria-label={texts.allQuestions}>
      {content()}
    </section>
  )
}

function Questions({ all, choice, onChoose }: ChoosingProps & { all: Question[] }) {
  const { questionPanel } = lang.assessmentImport
  // The id 0 is falsy, which `shown` below takes to mean no filter.
  const viewAll = { id: 0, name: questionPanel.viewAll }
  const [type, setType] = useState<{ id: string | number; name: string }>(viewAll)
  // By name, for number questions are offered as math questions.
  const shown = type.id ? all.filter(({ activityType }) => findQuestionMeta(activityType?.id)?.name === type.name) : all
  // Ids, as the questions in the choice may be other objects than those just loaded. For a random
  // choice the set is empty and no row is ticked.
  const chosen = chosenIn(choice)
  // A range counts places in the list that is shown, so 3 to 5 would mean other questions under
  // another filter. Its three questions are therefore kept as ticked ones, without `from` and
  // `to`.
  const handleFilter = (picked: unknown) => {
    setType(picked as typeof type)
    // What was chosen stays, though it is no longer all that is shown, or a range of it.
    if (choice.way !== 'random') onChoose({ way: 'ticked', questions: choice.questions })
  }
  // For a random choice the list shows all questions, whatever the filter, which is locked then. A
  // toggle works on `all` and not on `shown`, so ticks that the filter hides are kept: with the
  // first question ticked but hidden, ticking the third gives both, in the order of the source.
  return (
    <>
      <div className="ov-row">
        <h3 className="ov-grow">{questionPanel.allQuestions}</h3>
        <DropdownList
          aria-label={lang.assessmentBuilder.questionType}
          className="ab-import__filter"
          data={[viewAll, ...OFFERED_METAS]}
          valueField="id"
          textField="name"
          value={type}
          disabled={choice.way === 'random'}
          onChange={handleFilter}
        />
      </div>
      <WaysToChoose shown={shown} total={all.length} choice={choice} onChoose={onChoose} />
      <ul className="ab-import__list">
        <RowWindow
          items={choice.way === 'random' ? all : shown}
          renderRow={(question, index) => (
            <ImportQuestionItem
              key={question.id}
              item={question}
              number={index + 1}
              isSelected={chosen.has(question.id)}
              disabled={choice.way === 'random'}
              onClick={() => onChoose(toggleQuestion(choice, all, question))}
            />
          )}
        />
      </ul>
    </>
  )
}
