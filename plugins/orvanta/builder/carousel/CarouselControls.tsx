/*
 * Draws the button that adds a card and the toggle for student cards. Depending on the theme and
 * on what may be added, the add button acts at once, opens the layout picker or opens a short list
 * of kinds. Both menus hang on the same `opener` state, and their choices run through `choose`.
 */
import { type MouseEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { LessonTheme } from '#lesson/model/Lesson.ts'
import { DropdownOptions } from '#ui-kit/elements/buttons/DropdownOptions.tsx'
import { CardTemplatePicker } from './CardTemplatePicker.tsx'
import { FloatingMenu } from './FloatingMenu.tsx'

interface CarouselControlsProps {
  readOnly?: boolean
  theme?: LessonTheme
  enabledAddTool?: boolean
  canAddOnlyCards?: boolean
  showsStudentCards?: boolean
  onAddCardDidClick: (isSegment?: false, templateName?: string) => unknown
  onAddSegmentDidClick: () => unknown
  onToggleDidClick: () => unknown
}

/** The row under the cards: adds a card, with a layout where the lesson has a theme, and shows the student cards. */
export function CarouselControls({
  readOnly,
  theme,
  enabledAddTool = true,
  canAddOnlyCards,
  ...props
}: CarouselControlsProps) {
  // The pressed button while a menu is open, which also serves as the menu's anchor; undefined
  // means closed.
  const [opener, setOpener] = useState<HTMLElement>()
  const hasLayouts = Boolean(theme?.id)
  const texts = lang.core.carousel
  // With one kind of card and no layouts there is nothing to choose, so a press adds the card
  // directly.
  const isPlain = canAddOnlyCards && !hasLayouts
  const close = () => setOpener(undefined)
  // Calls `add` without arguments, so a card from the plain list gets the handler's defaults: no
  // segment and no template.
  const choose = (add: () => unknown) => {
    close()
    add()
  }
  // A second press closes the menu here, because `FloatingMenu` ignores presses on its own target.
  // If it closed on them too, this toggle could open it again.
  const handleAddDidClick = ({ currentTarget }: MouseEvent<HTMLElement>) =>
    isPlain ? props.onAddCardDidClick() : setOpener(opener ? undefined : currentTarget)
  const options = [
    { text: texts.moreOptions, header: true },
    { text: texts.contextMenuOptionInsertCard, icon: 'p-icon-insert-in-new-card', action: props.onAddCardDidClick },
    { text: texts.contextMenuOptionInsertSegment, icon: 'p-icon-folder', action: props.onAddSegmentDidClick },
  ]
  return (
    <div className="ov-carousel-controls">
      {enabledAddTool && (
        <button
          type="button"
          className="button button-secondary p-icon-plus ov-carousel-add"
          aria-expanded={isPlain ? undefined : Boolean(opener)}
          disabled={readOnly}
          onClick={handleAddDidClick}
        >
          <span>{lang.tools.addCard}</span>
        </button>
      )}
      {opener && (
        <FloatingMenu target={opener} onClose={close}>
          {hasLayouts ? (
            <CardTemplatePicker onTemplateSelected={(name) => choose(() => props.onAddCardDidClick(false, name))} />
          ) : (
            <DropdownOptions options={options} onSelect={({ action }) => choose(action as () => unknown)} />
          )}
        </FloatingMenu>
      )}
      <button
        type="button"
        className="button button-tertiary mod-icon p-icon-th-large js-show-secondary-cards"
        title={lang.lesson.builder.toolbar.teacherStudentView}
        aria-label={lang.lesson.builder.toolbar.teacherStudentView}
        aria-pressed={props.showsStudentCards}
        onClick={props.onToggleDidClick}
      />
    </div>
  )
}
