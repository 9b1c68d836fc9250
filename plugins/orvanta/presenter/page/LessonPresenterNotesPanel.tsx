import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import {
  AriaTab,
  AriaTabList,
  AriaTabPanel,
  AriaTabPanelWrapper,
  AriaTabWrapper,
} from '#ui-kit/elements/tabs/AriaTabs.tsx'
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
  const prefix = `props-tab-${useId()}`
  const [chosenId, setChosenId] = useState<string>()
  const texts = lang.lessonPresenter.notesPanel
  const tabs = [
    { id: `${prefix}card`, label: texts.cardNotes, notes: cardNotes },
    { id: `${prefix}lesson`, label: texts.lessonNotes, notes: lessonNotes },
  ].filter(({ notes }) => notes)
  const activeId = (tabs.find(({ id }) => id === chosenId) ?? tabs[0])?.id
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
        <AriaTabList>
          {tabs.map(({ id, label }) => (
            <AriaTab key={id} id={id} active={id === activeId} letterNavigationText={label}>
              {label}
            </AriaTab>
          ))}
        </AriaTabList>
        <AriaTabPanelWrapper>
          {tabs.map(({ id, notes }) => (
            <AriaTabPanel key={id} tabId={id} active={id === activeId}>
              <SanitizedHtml isBlock wrapperCls="ov-lesson-presenter__notes-panel__notes" text={notes} />
            </AriaTabPanel>
          ))}
        </AriaTabPanelWrapper>
      </AriaTabWrapper>
    </aside>
  )
}
