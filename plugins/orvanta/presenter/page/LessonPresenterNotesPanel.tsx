/*
 * Shows the teacher's notes in a side panel with tabs. Empty notes are filtered out first, and the
 * tabs and the active one are both taken from what is left. The chosen tab is kept in state even
 * while the panel is inactive and draws nothing.
 */
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { AriaTabWrapper } from '#ui-kit/elements/tabs/AriaTabs.tsx'
import { TabbedPanels } from '#ui-kit/elements/tabs/TabbedPanels.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'

interface NotesPanelProps {
  active?: boolean
  /** Rich text, as are the lesson's. */
  cardNotes?: string
  lessonNotes?: string
  onCloseDidClick?: () => unknown
}

/** The teacher's notes of the card and of the lesson, a tab for each that has any. */
export function LessonPresenterNotesPanel({ active, cardNotes, lessonNotes, onCloseDidClick }: NotesPanelProps) {
  // Keeps the tab ids of several panels on one page apart.
  const prefix = `props-tab-${useId()}`
  const [chosenId, setChosenId] = useState<string>()
  const texts = lang.lessonPresenter.notesPanel
  const notes = [
    { id: `${prefix}card`, title: texts.cardNotes, text: cardNotes },
    { id: `${prefix}lesson`, title: texts.lessonNotes, text: lessonNotes },
  ].filter(({ text }) => text)
  // If the lesson tab was chosen and its text is gone, the card tab takes over. Without any notes
  // this is undefined and there are no panels.
  const activeId = (notes.find(({ id }) => id === chosenId) ?? notes[0])?.id
  const panels = notes.map(({ id, title, text }) => ({
    ...{ id, title },
    content: <SanitizedHtml isBlock wrapperCls="ov-lesson-presenter__notes-panel__notes" text={text} />,
  }))
  if (!active) return null
  return (
    <aside className="ov-lesson-presenter__notes-panel">
      <Button
        buttonType={4}
        icon="p-icon-times"
        tooltip={lang.elementModal.closeLabel}
        wrapperCls="ov-lesson-presenter__notes-panel__exit-btn mod-icon"
        onClick={onCloseDidClick}
      />
      <AriaTabWrapper isHorizontal activeTabId={activeId} onChange={(id) => id && setChosenId(id)}>
        <TabbedPanels panels={panels} activeId={activeId} />
      </AriaTabWrapper>
    </aside>
  )
}
