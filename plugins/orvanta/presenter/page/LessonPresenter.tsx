/*
 * Draws the presenter's screen from the lesson and card in the lesson stores, and passes the
 * teacher's actions to the callbacks in its props. A phone outside local mode gets the mobile
 * controls alone. Otherwise stage, toolbar, carousel and, with a session manager, the connection
 * panel share the page, until the results viewer takes their place. Opening and leaving a lesson
 * part ways by mode: local mode goes through the desktop bridge and a save dialog, the other
 * through a chooser panel and the page's own exit.
 */
import { PageMark } from '#foundation/components/PageMark.tsx'
import './presenter.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { Suspense, useState } from 'react'
import { OpenPanel } from '#drive/choosers/OpenPanel.tsx'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { useCover } from '#foundation/routing/useCover.ts'
import { LessonActiveCardStore, LessonEditStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'
import { BuilderExitModal } from '#ui-kit/modals/BuilderExitModal.tsx'
import { pollViews } from '../pollViews.ts'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { Reconnecting } from '../session/Reconnecting.tsx'
import { LessonConnectionPanel, type SessionActions } from './LessonConnectionPanel.tsx'
import { LessonPresenterCarousel } from './LessonPresenterCarousel.tsx'
import { navigate } from './navigate.ts'
import { PresenterMobileControls } from './PresenterMobileControls.tsx'
import type { LessonParams } from './parseLessonRouteParams.ts'
import { StageSet } from './StageSet.tsx'
import { LessonPresenterToolBar } from './trays.tsx'

/**
 * The page's own chooser uses it too, so both panels offer the same kind of object.
 */
export const LESSONS_ONLY = { objectTypes: ['LESSON'] }

export interface LessonPresenterProps extends Required<EditHandlers>, SessionActions {
  lessonParams: Pick<LessonParams, 'isLocalApp'>
  readOnly?: boolean
  /** None in local mode. */
  presenterSessionManager?: PresenterSessionManager
  /**
   * A function, so that it is asked at the moment of exit and not at the last render.
   */
  hasUnsavedChanges(): boolean
  onOpenLesson(lessonId: string): unknown
  onExit(): unknown
  /**
   * Has to return a promise, since exitLocally puts a catch on it.
   */
  onLocalExit(shouldSave: boolean): Promise<unknown>
}

/** The lesson of the lesson stores before a class: the stage, the tray under it, and the session's panel. */
export const LessonPresenter = observer(function LessonPresenter(props: LessonPresenterProps) {
  const { readOnly, presenterSessionManager: manager, onCardEvent, onComponentEvent, onShareCard, onPollStart } = props
  const { isLocalApp } = props.lessonParams
  // Local mode keeps the full layout even where the phone query matches, and with it the exit that
  // asks about saving.
  const isCompact = useMediaQuery(DEVICE_QUERIES.PHONE) && !isLocalApp
  // Takes effect only with a session manager. The viewer replaces the stage instead of covering
  // it, so stage, tray and connection panel unmount while it is open.
  const [showResultsViewer, setShowResultsViewer] = useState(false)
  const [showOpenLessonPanel, setShowOpenLessonPanel] = useState(false)
  const [showExitModal, setShowExitModal] = useState(false)
  // All hooks stand above the early returns, because React needs them in the same order when the
  // lesson arrives or the phone query changes its answer.
  useCover(showResultsViewer, () => setShowResultsViewer(false))
  const { lesson } = LessonEditStore
  const { card } = LessonActiveCardStore
  // None or one: the viewer and the mobile controls take the active card as a list.
  const activeCards = card ? [card] : []
  const { ResultsViewerPanel } = pollViews
  if (!lesson) return <Preloader />
  if (isCompact) {
    return (
      <PresenterMobileControls
        {...{ lesson, activeCards, onCardEvent, onShareCard }}
        presenterSessionManager={manager}
        onExit={props.onExit}
      />
    )
  }

  const exitLocally = (shouldSave: boolean) => {
    // The dialog closes before the outcome is known, so after a cancelled or failed exit the
    // teacher is back at the lesson and can try again.
    setShowExitModal(false)
    // It fails when the teacher cancels one of the shell's dialogs, and the shell tells of its own troubles.
    props.onLocalExit(shouldSave).catch(() => undefined)
  }
  // In local mode, unsaved changes open the dialog, whose two answers call exitLocally with true
  // or false. With nothing to save it exits at once, passing false. Outside local mode the dialog
  // isn't even drawn, and asking is left to onExit.
  const handleExit = () => {
    if (!isLocalApp) props.onExit()
    else if (props.hasUnsavedChanges()) setShowExitModal(true)
    else exitLocally(false)
  }
  // A bridge without this method makes the button do nothing in local mode.
  const handleOpen = () => (isLocalApp ? DesktopBridge.openLessonForWhiteboard?.() : setShowOpenLessonPanel(true))
  const handleNavigate = (direction: string) => navigate(onCardEvent, direction)
  return (
    <main className="ov-page ov-lesson-presenter">
      <PageMark name="shows-class" />
      <h1 className="ov-hidden-label">{lesson.name}</h1>
      {showResultsViewer && manager ? (
        <div className="ov-lesson-presenter-results-viewer lesson-presenter">
          <Suspense fallback={<Preloader />}>
            <ResultsViewerPanel
              wrapperCls="results-viewer-ctr"
              activeCards={activeCards}
              presenterSessionManager={manager}
              onClose={() => setShowResultsViewer(false)}
            />
          </Suspense>
        </div>
      ) : (
        <div
          className={clsx('ov-lesson-presenter-inner', DesktopBridge.isEmbeddedInsideDesktop() && 'mod-beside-wheel')}
        >
          <StageSet
            {...{ readOnly, isLocalApp, onCardEvent, onComponentEvent, onPollStart }}
            presenterSessionManager={manager}
            onNavigate={handleNavigate}
          />
          <div className="ov-lesson-presenter-tray">
            <LessonPresenterToolBar
              {...{ isLocalApp, onCardEvent, onComponentEvent }}
              onOpen={handleOpen}
              onExit={handleExit}
              onNavigate={handleNavigate}
            />
            <LessonPresenterCarousel onCardEvent={onCardEvent} />
          </div>
          {manager && (
            <LessonConnectionPanel
              {...{ onShareCard, onPollStart }}
              presenterSessionManager={manager}
              onShowResultsViewer={() => setShowResultsViewer(true)}
            />
          )}
          {showOpenLessonPanel && (
            <OpenPanel
              showPanel
              filter={LESSONS_ONLY}
              onPanelCancel={() => setShowOpenLessonPanel(false)}
              onPanelSubmit={([chosen]) => {
                // Closes on every submit, also when the first choice has no objectId and no lesson
                // is opened.
                setShowOpenLessonPanel(false)
                if (chosen?.objectId) props.onOpenLesson(chosen.objectId)
              }}
            />
          )}
        </div>
      )}
      {isLocalApp ? (
        <BuilderExitModal
          isActive={showExitModal}
          body={lang.lesson.presenter.fileConfirmation}
          onSave={() => exitLocally(true)}
          onDontSave={() => exitLocally(false)}
          onCancel={() => setShowExitModal(false)}
        />
      ) : (
        <Reconnecting />
      )}
    </main>
  )
})
