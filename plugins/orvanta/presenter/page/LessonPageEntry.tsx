/*
 * Looks up the lesson that a presenter address means and draws the outcome: a preloader, an
 * explanation with a retry, a redirect, a running presentation or a lesson chooser. For a found
 * lesson, an effect creates a Presentation, whose callbacks and manager feed the view, and
 * destroys it when the lesson or parameters change or the page goes. Meanwhile two reactions
 * compare the page with what the session's state says is presented. The view's exit and its change
 * of lesson first ask for agreement, and only then is the address touched.
 */
import './presenter.css'
import { reaction } from 'mobx'
import { useLayoutEffect, useMemo, useState } from 'react'
import { OpenPanel } from '#drive/choosers/OpenPanel.tsx'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LessonActiveCardStore } from '#lesson/commands/lessonToolStores.ts'
import { saveLessonFile } from '#lesson/commands/saveLessonFile.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { StopsContext } from '#ui-kit/media/FilePlayer.tsx'
import { ClassSessionController } from '../session/ClassSessionController.ts'
import { findPresentationRoute, findPresentedId, presenterRoute } from '../session/presenterRoute.ts'
import { findPresentedLesson } from './findPresentedLesson.ts'
import { LESSONS_ONLY, LessonPresenter as PresenterView } from './LessonPresenter.tsx'
import { mayLeave } from './mayLeave.tsx'
import { Presentation } from './Presentation.ts'
import { type LessonPageProps, type LessonParams, parseLessonRouteParams } from './parseLessonRouteParams.ts'

/** The page of the presenter's routes: finds the lesson that the address means, and presents it. */
export default function LessonPageHost(props: LessonPageProps) {
  // A changed address gives another JSON key below, so React mounts PresenterPage anew with fresh
  // state. Equal values in a new object keep the page and its presentation.
  const params = parseLessonRouteParams(props)
  // The builder has a page of its own.
  return params.isBuilder ? <div /> : <PresenterPage key={JSON.stringify(params)} params={params} />
}

export const LessonPresenter = (props: LessonPageProps) => <LessonPageHost {...props} useLessonPresenter />
export const LessonBuilder = (props: LessonPageProps) => <LessonPageHost {...props} useLessonBuilder />

function PresenterPage({ params: given }: { params: LessonParams }) {
  // Holds on to the first object. The effect in Presenting depends on its identity, and an equal
  // but new object would tear the presentation down.
  const [params] = useState(given)
  const [attempt, setAttempt] = useState(0)
  // The attempt number is the key of the load, so going from 0 to 1 looks the lesson up again. A
  // rejected lookup turns into a title and description, and so ends in NoLesson.
  const { value: found } = useLoaded(String(attempt), () => findPresentedLesson(params).catch(explain))
  // Must stay the same function, as it is a dependency of the effect in Presenting.
  const lookAgain = useMemo(() => () => setAttempt((earlier) => earlier + 1), [])
  if (!found) return <Preloader />
  // Outcomes are told apart by the property they carry. One with none of the three reaches the
  // last two cases: a joining page says that nothing is presented, another offers the chooser.
  if ('title' in found) return <NoLesson params={params} {...found} onTryAgain={lookAgain} />
  // Redirect gets the route without its first character, while AppRouter.replace below gets it
  // whole.
  if ('movedTo' in found) return <Redirect to={routeOf(found.movedTo, params).slice(1)} />
  if ('lesson' in found) return <Presenting lesson={found.lesson} params={params} onOtherLesson={lookAgain} />
  if (params.isJoining)
    return <NoLesson params={params} {...lang.lessonPresenter.notPresenting} onTryAgain={lookAgain} />
  return <LessonChooser params={params} onCancel={() => leavePage()} />
}

interface PresentingProps {
  lesson: Lesson
  params: LessonParams
  /** The board that this page has joined presents something else now. */
  onOtherLesson(): void
}

function Presenting({ lesson, params, onOtherLesson }: PresentingProps) {
  // The wrapper is a new object at each callback, so React renders again though the Presentation
  // inside is the same one.
  const [shown, setShown] = useState<{ presentation: Presentation }>()
  useLayoutEffect(() => {
    // By the time of the microtask the constant is assigned, even if the constructor calls back at
    // once; reading it during the constructor would throw.
    const presentation: Presentation = new Presentation(lesson, params, () =>
      queueMicrotask(() => setShown({ presentation })),
    )
    const { manager } = presentation
    const isElsewhere = () => presentation.isRemote && manager?.status === 'ready' && findPresentedId(manager.state)
    // When lesson A is shown and the id turns to B, a joining page looks up again, and another
    // goes to the join route, where the join constant stands in place of a lesson id. No id, or A
    // itself, changes nothing.
    const stopWatching = reaction(isElsewhere, (id) => {
      if (!id || id === lesson.id) return
      presentation.forgetPlace()
      if (params.isJoining) onOtherLesson()
      else AppRouter.replace(routeOf(CONSTANTS.PRESENTER.JOIN, params))
    })
    // The board goes on with its lesson after something else was presented elsewhere, and left. While it is cut off, it
    // doesn't know what is presented by now.
    const stopNaming = reaction(
      () => LessonActiveCardStore.card?.id,
      () => {
        // Read when the card's id changes, and not tracked: a change of the manager's state alone
        // doesn't set this off.
        const isOnBoard = !presentation.isRemote && !presentation.isLeft && manager?.status === 'ready'
        if (!isOnBoard || ConnectionManager.isLost || findPresentationRoute(manager.state)) return
        void ClassSessionController.presentAgain(lesson.id)
      },
    )
    // Both functions read the presentation when they are called, so they go by its flags of that
    // moment and not of the mount.
    const stopGuarding = params.isLocalApp
      ? undefined
      : guardLeaving(
          () => !presentation.isLeft && presentation.holdsTeacher,
          () => leavePresentation(presentation),
        )
    // The reactions end before the presentation is destroyed, so that its teardown can't send the
    // page elsewhere or present the lesson again.
    return () => {
      stopGuarding?.()
      stopNaming()
      stopWatching()
      presentation.destroy()
    }
  }, [lesson, params, onOtherLesson])
  // Lasts until the presentation has called back for the first time.
  if (!shown) return <Preloader />

  const { presentation } = shown
  const leaveFor = async (go: () => void) => {
    if (await leavePresentation(presentation)) go()
  }
  // Where lessonService answers about unsaved changes, its answer wins, even false. Only null or
  // undefined falls back on the presentation's own isChanged.
  const { lessonService } = DesktopBridge
  // A save that gives a falsy result stops the exit, so the lesson stays open. A rejection passes
  // on to the view, which catches it.
  const handleLocalExit = async (shouldSave: boolean) => {
    if (shouldSave && !(await saveLessonFile({ isQuiet: true, isLeft: true }))) return
    await (params.isWhiteboard ? DesktopBridge.exitWhiteboard?.() : lessonService?.exitBuilder())
  }
  return (
    <StopsContext value={presentation.stops}>
      <PresenterView
        lessonParams={params}
        presenterSessionManager={presentation.manager}
        hasUnsavedChanges={() => Boolean(lessonService?.hasUnsavedChanges() ?? presentation.isChanged)}
        onCardEvent={presentation.onCardEvent}
        onComponentEvent={presentation.onComponentEvent}
        onShareCard={presentation.shareCard}
        onPollStart={presentation.startPoll}
        onOpenLesson={(id) => id === lesson.id || leaveFor(() => AppRouter.replace(routeOf(id, params)))}
        onExit={() => leaveFor(leavePage)}
        onLocalExit={handleLocalExit}
      />
    </StopsContext>
  )
}

/**
 * Forgets the place only after a yes, so a teacher who stays keeps it. The result tells the caller
 * whether to go on.
 */
async function leavePresentation(presentation: Presentation): Promise<boolean> {
  const isAgreed = await mayLeave(presentation)
  if (isAgreed) presentation.forgetPlace()
  return isAgreed
}

/**
 * Only the first chosen object counts, and one without an objectId leaves the address alone.
 */
function LessonChooser({ params, onCancel }: { params: LessonParams; onCancel(): void }) {
  return (
    <OpenPanel
      showPanel
      filter={LESSONS_ONLY}
      onPanelCancel={onCancel}
      onPanelSubmit={([chosen]) => chosen?.objectId && AppRouter.replace(routeOf(chosen.objectId, params))}
    />
  )
}

interface NoLessonProps {
  params: LessonParams
  title: string
  description: string
  onTryAgain(): void
}

/**
 * In local mode the text stands alone; the chooser opens only from the buttons, so it doesn't
 * appear there either.
 */
function NoLesson({ params, title, description, onTryAgain }: NoLessonProps) {
  const [isChoosing, setIsChoosing] = useState(false)
  return (
    <main className="empty-state vertical-center">
      <span className="p-icon-resource-icon-lesson" aria-hidden="true" />
      <h1 role="alert">{title}</h1>
      <p>{description}</p>
      {!params.isLocalApp && (
        <div className="ov-buttons mod-center">
          <Button text={lang.core.header.exit} onClick={() => leavePage()} />
          <Button text={lang.presenter.session.tryAgain} onClick={onTryAgain} />
          <Button buttonType={1} text={lang.lessonPresenter.chooseLesson} onClick={() => setIsChoosing(true)} />
        </div>
      )}
      {isChoosing && <LessonChooser params={params} onCancel={() => setIsChoosing(false)} />}
    </main>
  )
}

/** A school that can't do it now, such as one with a full disk, says nothing of the lesson. */
function explain(reason: unknown): { title: string; description: string } {
  ErrorLog.warn('LessonPageEntry', reason)
  const { title, description } = lang.card.stage.notOpened
  // Only a reason equal to this very string gets its own description; the title is the general one
  // in both cases.
  const { GATEWAY_TIMEOUT } = lang.security.errorCodes
  return { title, description: reason === 'GATEWAY_TIMEOUT' ? GATEWAY_TIMEOUT : description }
}

/** With the same class. */
function routeOf(lessonId: string, { paramType, paramId }: LessonParams): string {
  // Only a section goes along. The paramId of another paramType is dropped, and the route is built
  // without a class.
  return presenterRoute('LESSON', lessonId, paramType === CONSTANTS.PRESENTER.SECTION ? paramId : undefined)
}
