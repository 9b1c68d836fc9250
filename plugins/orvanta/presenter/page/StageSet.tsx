/*
 * Lays out the card stage with its notes panel and turns the page keys into steps through the
 * lesson. The notes come from the stores, the stage gets its props unchanged, and a single toggle
 * serves both the stage and the panel's close button.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent, useState } from 'react'
import { LessonActiveCardStore, LessonEditStore } from '#lesson/commands/lessonToolStores.ts'
import { LessonStage, type LessonStageProps } from '#lesson/stage/card/LessonStage.tsx'
import { LessonPresenterNotesPanel } from './LessonPresenterNotesPanel.tsx'

/** What a clicker sends. */
const DIRECTIONS = new Map([
  ['PageDown', 'next'],
  ['PageUp', 'previous'],
])

interface StageSetProps extends LessonStageProps {
  onNavigate(direction: string): unknown
}

/** The presented card, with the teacher's notes beside it on demand. */
export const StageSet = observer(function StageSet({ onNavigate, ...stage }: StageSetProps) {
  // Outlives a change of card: where neither card nor lesson has notes the panel is inactive, and
  // it comes back on the next card that has some.
  const [showNotesPanel, setShowNotesPanel] = useState(false)
  const cardNotes = LessonActiveCardStore.card?.notes ?? ''
  const lessonNotes = LessonEditStore.lesson?.notes ?? ''
  const handleNotesToggle = () => setShowNotesPanel(!showNotesPanel)

  // An effect event sees the latest onNavigate, though the listener is added only once.
  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const direction = DIRECTIONS.get(event.key)
    // The target can be the document itself, which has no closest.
    const isBusy = (event.target as Element).closest?.('input, textarea, [contenteditable=true], [role$=dialog]')
    if (!direction || isBusy || event.defaultPrevented) return
    // Keeps the browser from scrolling the page as well.
    event.preventDefault()
    onNavigate(direction)
  })
  useEffect(() => {
    const listening = new AbortController()
    // The controller serves as the options object, because its signal property is the one that
    // addEventListener reads.
    document.addEventListener('keydown', (event) => handleKeyDown(event), listening)
    return () => listening.abort()
  }, [])

  return (
    <div className="ov-lesson-presenter-stage-set">
      <LessonPresenterNotesPanel
        active={showNotesPanel && Boolean(cardNotes || lessonNotes)}
        cardNotes={cardNotes}
        lessonNotes={lessonNotes}
        onCloseDidClick={handleNotesToggle}
      />
      <div className="ov-lesson-presenter-stage">
        <LessonStage {...stage} onNotesToggle={handleNotesToggle} />
      </div>
    </div>
  )
})
