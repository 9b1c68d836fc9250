/*
 * Shows a passage with its title and body, or an empty state with a button to create one. It has
 * no state and makes no requests: creating, editing and deleting are left to the callbacks. The
 * body goes through the same editor component as writing does, switched to read-only.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { Passage } from '../../model/Question.ts'
import { PassageEditor } from '../PassageEditor.tsx'

export interface PassageItemProps {
  /**
   * May be a placeholder that has only a title; it is the id that decides whether there is a
   * passage.
   */
  passageSchemaItem?: Partial<Passage>
  /** The assessment has passages, though none is on show. */
  hasOthers?: boolean
  /**
   * Disables the create button in the empty state, but takes the edit and delete buttons away
   * altogether.
   */
  readOnly?: boolean
  onAddPassageClick?: () => unknown
  onEdit?: (passage: Partial<Passage>) => unknown
  onDelete?: (id: string) => unknown
}

/** One passage; without an id, the offer to write one. */
export function PassageItem({
  passageSchemaItem: passage = {},
  hasOthers,
  readOnly,
  onAddPassageClick,
  onEdit,
  onDelete,
}: PassageItemProps) {
  const texts = lang.assessmentPassage.passageItem
  // Held in a constant so that, after the check below, the delete handler passes on a definite
  // string.
  const { id } = passage
  if (!id) {
    return (
      <div className="empty-state passage small">
        <span className="p-icon-file-text" aria-hidden />
        <h3>{hasOthers ? texts.noPassageTitle : texts.noPassages}</h3>
        <p>{texts.createPassage}</p>
        <Button
          text={lang.assessmentPassage.passageItem.create}
          icon="p-icon-plus"
          disabled={readOnly}
          action={() => onAddPassageClick?.()}
        />
      </div>
    )
  }
  // A protected passage can be read but offers no editing or deleting, even where the panel is not
  // read-only.
  return (
    <article className="passage-content">
      <div className="ov-row">
        <h3 className="passage-content__title ov-grow">{passage.title}</h3>
        {!readOnly && !passage.isProtected && (
          <div className="passage-content__actions">
            <Button buttonType={3} icon="p-icon-edit" tooltip={texts.edit} action={() => onEdit?.(passage)} />
            <Button
              buttonType={3}
              icon="p-icon-trash-o"
              tooltip={texts.delete}
              wrapperCls="delete-passage"
              action={() => onDelete?.(id)}
            />
          </div>
        )}
      </div>
      <PassageEditor
        readOnly
        aria-label={passage.title}
        wrapperCls="passage-content__body"
        content={passage.passageText}
      />
    </article>
  )
}
