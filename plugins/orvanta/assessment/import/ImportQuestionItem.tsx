/*
 * Draws one question of the import list as a checkbox with its number, type, text and date of last
 * change. It keeps no state: a click only calls `onClick`, and the tick changes when the parent
 * passes a new `isSelected`.
 */
import clsx from 'clsx'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { Question } from '../model/Question.ts'
import { findQuestionMeta, Unsupported } from '../model/QuestionTypes.ts'

export interface ImportQuestionItemProps {
  item: Question
  /** Its place in the list, by which a range counts. */
  number: number
  isSelected: boolean
  /**
   * Set while questions are to be drawn at random, since none can be ticked singly then.
   */
  disabled?: boolean
  onClick: () => unknown
}

export function ImportQuestionItem({ item, number, isSelected, disabled, onClick }: ImportQuestionItemProps) {
  // A question with an unknown type, or with none, still gets a name and an icon, so it stays in
  // the list and the numbering has no gap.
  const { name, icon } = findQuestionMeta(item.activityType?.id) ?? Unsupported
  // The label encloses the whole row, so a click on the text or the icon ticks the box as well.
  // Empty instructions give way to the cloze text.
  return (
    <li className={clsx('item', isSelected && 'selected')}>
      <label className={clsx('ov-check list-item', disabled && 'is-disabled')}>
        <input type="checkbox" checked={isSelected} disabled={disabled} onChange={onClick} />
        <i />
        <span className="ov-num ov-muted">{number}</span>
        <span className="resource-icon-container">
          <span className={icon} aria-hidden />
        </span>
        <span className="resource-info ov-grow">
          <SanitizedHtml
            textFriendly
            wrapperCls="resource-info-title ov-cut"
            text={item.instructions || item.metadata?.clozeText}
          />
          <span className="resource-info-meta ov-cut">
            <span className="resource-info-object-type">{name}</span>
            {' · '}
            {labelled(
              lang.resourceAttachment.resourceList.modified,
              <LocalizedDate format="lll">{item.lastUpdatedOn}</LocalizedDate>,
            )}
          </span>
        </span>
      </label>
    </li>
  )
}
