import { Suspense, useMemo } from 'react'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import type { BuilderStore } from '../page/BuilderStore.ts'
import { guests } from '../page/guests.ts'

/** The dialog that gives a card questions. The server links them, so the lesson is read again for the card's count. */
export function QuestionImport({ store, lesson, card }: { store: BuilderStore; lesson: Lesson; card: Card }) {
  const Modal = guests.LessonAssessmentImportModal
  const copy = useMemo(() => ({ ...lesson }), [lesson])
  const { activeTool } = store
  const handleImport = () => {
    // Whoever closed the dialog before the questions came may have opened something else, or the same for another card.
    if (store.activeTool === activeTool) store.closePanel()
    void store.lessonManager.link.reload()
  }
  return (
    <Suspense>
      <Modal
        isActive
        lesson={copy}
        cardId={card.id}
        assessmentId={lesson.assessment?.id}
        assessmentSectionId={card.assessmentSection?.id}
        onImport={handleImport}
        onExit={store.closePanel}
      />
    </Suspense>
  )
}
