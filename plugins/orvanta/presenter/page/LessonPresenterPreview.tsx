/*
 * Draws the builder's lesson with the presenter's stage, toolbar and carousel, but gives them no
 * session manager. These parts take their state from shared stores, which the effects here reset
 * and then fill from lessonManager.
 */
import './presenter.css'
import { useLayoutEffect } from 'react'
import { LessonEditStore, LessonSessionStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'
import type { LessonEditingController } from '#lesson/editing/LessonEditingController.ts'
import { showInStores } from '#lesson/stage/card/showInStores.ts'
import { LessonPresenterCarousel } from './LessonPresenterCarousel.tsx'
import { navigate } from './navigate.ts'
import { StageSet } from './StageSet.tsx'
import { LessonPresenterPreviewToolBar } from './trays.tsx'

export interface LessonPresenterPreviewProps extends Required<EditHandlers> {
  isLocalApp?: boolean
  lessonManager?: LessonEditingController
  onPreviewDidToggle(): unknown
}

/** The lesson inside the builder as the presenter would show it, without a class. Draw it anew after each change. */
function LessonPresenterPreview(props: LessonPresenterPreviewProps) {
  const { isLocalApp, lessonManager, onCardEvent, onComponentEvent, onPreviewDidToggle } = props
  // Stands before the effect below, as React runs effects in order: the tools are reset first,
  // then the lesson is shown.
  useLayoutEffect(() => {
    LessonEditStore.setExcludeSections(false)
    LessonToolStore.reset()
    LessonSessionStore.setShowNames(false)
    void lessonManager?.clearCurrentSelection()
  }, [lessonManager])
  // Without a dependency list it runs after each render, which is what carries the builder's
  // changes into the stores. With a list, changes inside the same manager would be missed.
  useLayoutEffect(() => {
    if (lessonManager) showInStores(lessonManager)
  })
  // Stage and toolbar navigate by the same function, so both end in onCardEvent.
  const shared = { onCardEvent, onComponentEvent, onNavigate: (direction: string) => navigate(onCardEvent, direction) }
  return (
    <div className="ov-page ov-lesson-presenter-preview lesson-presenter presenter-stage">
      <div className="ov-lesson-presenter-inner">
        <StageSet
          {...shared}
          isLocalApp={isLocalApp}
          isInPresenterPreviewMode
          readOnly={false}
          onPollStart={() => {}}
        />
        <div className="ov-lesson-presenter-tray">
          <LessonPresenterPreviewToolBar {...shared} onExit={onPreviewDidToggle} />
          <LessonPresenterCarousel onCardEvent={onCardEvent} />
        </div>
      </div>
    </div>
  )
}

export default LessonPresenterPreview
