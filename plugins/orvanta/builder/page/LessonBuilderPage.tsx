/*
 * Opens the lesson that the route names and shows the builder, or the reason why it can't be
 * shown. LessonLoader fetches or creates the lesson and wraps it in a BuilderStore; OpenLesson
 * then draws the builder and its preview from that store and destroys it at the end. Until there
 * is an outcome a spinner stands in. A failed load can be tried again, while a refused one leads
 * back to the drive page.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { Suspense, useEffect, useEffectEvent, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showError } from '#foundation/notices/showNotice.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { useCover } from '#foundation/routing/useCover.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { createLesson, getBuilderLesson, getOVDWhiteboardLesson } from '#lesson/model/LessonFactory.ts'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { usePanelFocus } from '#ui-kit/focus/takeFocus.ts'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'
import { BuilderStore } from './BuilderStore.ts'
import { guests } from './guests.ts'
import { LessonBuilderView } from './LessonBuilderView.tsx'
import { leaveBuilder } from './leaveBuilder.ts'
import { type BuilderConfig, type BuilderRoute, isBuilderMode, readBuilderRoute } from './readBuilderRoute.ts'
import './builder.css'

const NOTICE_DELAY = 1200

/** The page of the builder's routes: online, in the desktop shell's offline window and as its whiteboard. */
export default function LessonBuilderPage({ params, config = {}, wrapperCls }: RouteProps & { wrapperCls?: string }) {
  // The lesson id is also the loader's key, so another id in the route mounts a fresh loader and
  // ends the old store, instead of reusing its state.
  const route = readBuilderRoute(params)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a long press on a card or a tool opens no menu of the browser
    <div
      className={clsx('ov-lesson-builder', wrapperCls)}
      onContextMenu={(event) =>
        (event.target as Element).closest('input, textarea, [contenteditable]') || event.preventDefault()
      }
    >
      {isBuilderMode(config) && <LessonLoader key={route.lessonId} route={route} config={config} />}
    </div>
  )
}

function LessonLoader({ route, config }: { route: BuilderRoute; config: BuilderConfig }) {
  // Undefined means still loading, or that the failure was handled elsewhere: by the desktop shell
  // or by turning away.
  const [outcome, setOutcome] = useState<BuilderStore | 'deleted' | 'failed'>()
  const [attempt, setAttempt] = useState(1)

  // Asks isWanted after each wait. A store made for a page that has gone would never be destroyed,
  // since that is left to OpenLesson, which wouldn't be mounted.
  const open = useEffectEvent(async (isWanted: () => boolean) => {
    if (!route.lessonId && !config.isWhiteboard) {
      const { id } = await createLesson(route.directoryId)
      // A reload then opens this lesson, and makes no second one.
      if (isWanted()) AppRouter.replace(`/${ROUTES.PLANNER}/${id}`)
      // No outcome here: the new address carries the id, which changes the key above, and the
      // loader mounted for it opens the lesson.
      return undefined
    }
    // The id is certain to be there in the second branch, because a route without one has already
    // returned unless this is the whiteboard.
    const lesson = await (config.isWhiteboard
      ? getOVDWhiteboardLesson()
      : getBuilderLesson(route.lessonId!, config.isLocalApp))
    if (!isWanted()) return undefined
    // A lesson that wasn't found, or whose isLastShowing is set, gets the same message as a
    // deleted one.
    return !lesson || lesson.deleted || lesson.isLastShowing ? 'deleted' : new BuilderStore(lesson, route, config)
  })
  const handleFailure = useEffectEvent((failure: unknown) => {
    ErrorLog.error('LessonBuilderPage -> open', failure)
    // The shell's service takes over for a local lesson, so the page sets no outcome and keeps its
    // spinner.
    if (config.isLocalApp && DesktopBridge.isDesktopApp()) DesktopBridge.lessonService?.handleLessonLoadError(failure)
    else if (isRefusal(failure)) turnAway()
    else setOutcome('failed')
  })

  useEffect(() => {
    // attempt starts at 1 and only rises, so this begins as true. Raising it is what runs the
    // effect again for a retry.
    let isWanted = attempt > 0
    open(() => isWanted).then(setOutcome, (failure) => isWanted && handleFailure(failure))
    return () => {
      isWanted = false
    }
  }, [attempt])

  if (outcome instanceof BuilderStore) return <OpenLesson store={outcome} />
  if (outcome === 'deleted') {
    const { title, description } = lang.lesson.error.deletedLesson
    const back = { noLabel: lang.elementModal.backLabel, noButtonType: 2, onModalExit: leaveBuilder } as const
    return <ConfirmationModal isActive useCloseOnly titleText={title} bodyText={description} {...back} />
  }
  if (outcome === 'failed') {
    // Clearing the outcome brings the spinner back, and attempt going from 1 to 2 starts the
    // second load.
    const handleRetry = () => {
      setOutcome(undefined)
      setAttempt(attempt + 1)
    }
    return <LoadFailure onRetry={handleRetry} />
  }
  return (
    <div className="ov-lesson-builder__waiting" role="status">
      <Spinner />
      {lang.lessonBuilder.loading}
    </div>
  )
}

const OpenLesson = observer(function OpenLesson({ store }: { store: BuilderStore }) {
  // The store outlives the preview and every redraw; it ends when this component goes or is given
  // another store.
  useEffect(() => () => store.destroy(), [store])

  const { state, togglePreviewer } = store
  const preview = usePanelFocus<HTMLDivElement>(togglePreviewer)
  // Passes false outright rather than letting the store flip the value, so a second call can't
  // open the preview again.
  const closePreview = () => store.handlePreviewDidToggle(undefined, false)
  useCover(Boolean(togglePreviewer), closePreview)
  const Preview = guests.LessonPresenterPreview
  // The controller hasn't reported yet. The hooks stay above this return, as React needs them in
  // the same order on each render.
  if (!state) return null
  // The builder stays mounted behind the preview without its stage, so its zoom, cursor mode and
  // open bars are still there afterwards.
  return (
    <>
      <LessonBuilderView store={store} state={state} renderStage={!togglePreviewer} />
      {togglePreviewer && (
        <div ref={preview} className="ov-lesson-builder__preview" tabIndex={-1}>
          <Suspense fallback={<LoadingSpinner />}>
            <Preview
              isLocalApp={store.isLocalApp}
              lessonManager={store.lessonManager}
              onCardEvent={store.handleCardEvent}
              onComponentEvent={store.handleComponentEvent}
              onPreviewDidToggle={closePreview}
            />
          </Suspense>
        </div>
      )}
    </>
  )
})

function LoadFailure({ onRetry }: { onRetry: () => void }) {
  const { title, msg, yesText, noText } = lang.builder.fetch
  return (
    <main className="empty-state ov-lesson-builder__waiting" role="alert">
      <span className="p-icon-wifi-off" aria-hidden="true" />
      <h1>{title}</h1>
      <p>{msg}</p>
      <div className="ov-row">
        <button type="button" className="button button-secondary" onClick={leaveBuilder}>
          {noText}
        </button>
        <button type="button" className="button button-primary" onClick={onRetry}>
          {yesText}
        </button>
      </div>
    </main>
  )
}

/**
 * Leaves first and speaks later: 1.2 seconds on, notices raised in the meantime are cleared so
 * that this error stands alone on the new page.
 */
function turnAway(): void {
  AppRouter.replace(`/${ROUTES.DRIVE_PAGE}`)
  setTimeout(() => {
    clearNotices()
    showError(lang.security.errorCodes['error.lesson.invalidLessonId'])
  }, NOTICE_DELAY)
}
