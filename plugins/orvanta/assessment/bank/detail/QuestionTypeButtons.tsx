/*
 * Offers the question types as a set of buttons and reports the one that is clicked. The types
 * come from the source that the type dropdown also uses, so both offer the same entries under the
 * same names. A failed load shows a message whose retry button starts the load again.
 */
import clsx from 'clsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { QuestionTypeName } from '../../model/Constants.ts'
import { QUESTION_TYPE_LIST } from './pickers.tsx'

const { ACTIVITY_TYPE_MAPS, ACTIVITY_TYPE_CLASSNAMES } = ASSESSMENT_CONSTANTS

export interface QuestionTypeButtonsProps {
  onActivityTypeSelect: (type: { id: string; activityType?: QuestionTypeName }) => unknown
}

/** One button for each type of question. */
export function QuestionTypeButtons({ onActivityTypeSelect }: QuestionTypeButtonsProps) {
  // Until the load is done types is undefined, and the spinner stands in for the buttons. An empty
  // list still counts as loaded and gives an empty container.
  const { value: types, hasFailed, reload } = useLoaded('types', () => QUESTION_TYPE_LIST.source())
  if (hasFailed) return <ListFailure title={lang.bank.failures.types} onRetry={reload} />
  return (
    <div className="activity-selector-container">
      {types?.map(({ id, name }) => (
        <button
          key={id}
          type="button"
          className="button button-secondary mod-stacked"
          onClick={() => onActivityTypeSelect({ id, activityType: ACTIVITY_TYPE_MAPS[id] })}
        >
          <span className={clsx(ACTIVITY_TYPE_CLASSNAMES[id])} aria-hidden />
          {name}
        </button>
      )) ?? <LoadingSpinner />}
    </div>
  )
}
