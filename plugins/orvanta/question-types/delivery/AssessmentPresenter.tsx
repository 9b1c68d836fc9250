/*
 * Draws the teacher's page while an assessment is given. The page makes a store for the
 * assessment, class and host, has it load, and destroys it when one of these changes. The store's
 * phase then picks what the stage shows: a spinner, a failure, the settings form, or a status with
 * its controls. Buttons call the store's handlers, and the observers draw again from what changes
 * in the store or its session, so the components below the page keep no state of their own.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { PageMark } from '#foundation/components/PageMark.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { useCover } from '#foundation/routing/useCover.ts'
import { Reconnecting } from '#presenter/session/Reconnecting.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { CountdownTimer } from '#ui-kit/elements/CountdownTimer.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { LiveResults } from '../results/LiveResults.tsx'
import { AssessmentPresenterHeader } from './AssessmentPresenterHeader.tsx'
import { AssessmentPresenterStore } from './AssessmentPresenterStore.ts'
import { DeliverySettings, SessionCode } from './DeliverySettings.tsx'
import { followShellSession, openOwnSession } from './LiveSession.ts'

interface StoreProps {
  store: AssessmentPresenterStore
}

/** The teacher's page for giving an assessment: `<assessment>[/section/<class>]`, or in the shell a file's folder. */
export default function AssessmentPresenterPage({ params: [assessmentId = '', , sectionId], config }: RouteProps) {
  const { isLocalApp = false } = (config ?? {}) as { isLocalApp?: boolean }
  const [store, setStore] = useState<AssessmentPresenterStore>()
  // The store is made in an effect, not while rendering, because it starts listening at once and
  // needs a matching `destroy`. Until the effect has run there is no store, and the page draws
  // nothing.
  useEffect(() => {
    const opened = new AssessmentPresenterStore(
      isLocalApp ? followShellSession() : openOwnSession(sectionId),
      isLocalApp,
    )
    setStore(opened)
    // Needn't be awaited: `load` catches its own failures and puts them into the store, where the
    // stage shows them.
    void opened.load(assessmentId)
    // Can be handed over bare because the store binds its methods. It also destroys the session
    // that was opened for this store.
    return opened.destroy
  }, [assessmentId, sectionId, isLocalApp])
  return store && <AssessmentPresenter store={store} />
}

export const AssessmentPresenter = observer(function AssessmentPresenter({ store }: StoreProps) {
  const { phase, session, isLocalApp, assessmentToken } = store
  const { manager } = session
  useCover(store.asksBeforeExit, store.handleExit)
  // Applies only while the delivery runs. After the end the results stay on view whatever the
  // toggle says, so there is nothing to go back to.
  useCover(store.asksBeforeExit && store.showResultsViewer, store.toggleResultsViewer)
  // Results need both a session manager and a delivery's token. They show when the teacher asks
  // for them, and without asking once the delivery has ended.
  const showsResults = manager && assessmentToken && (store.showResultsViewer || phase === 'ended')
  return (
    <main className={clsx('ov-assessment-presenter', showsResults && 'mod-results')}>
      <PageMark name="shows-class" />
      <AssessmentPresenterHeader
        title={store.title}
        isEnded={!store.runningToken}
        isLocalApp={isLocalApp}
        unrespondedUsers={store.unrespondedUsers}
        onExit={store.handleExit}
        onShowResultsViewer={store.toggleResultsViewer}
      />
      <div className="ov-assessment-presenter__stage">
        <Stage store={store} />
      </div>
      {showsResults && <LiveResults presenterSessionManager={manager} assessmentToken={assessmentToken} />}
      {!isLocalApp && <Reconnecting />}
    </main>
  )
})

const Stage = observer(function Stage({ store }: StoreProps) {
  const { phase, session, configuration } = store
  const { manager, state } = session
  const texts = lang.assessmentPresenter
  if (phase === 'loading') return <LoadingSpinner />
  // The store reports `failed` before `noSession`, so with `noSession` its failure is empty and
  // the heading falls back to the general text. Trying again is offered only where a manager
  // exists to do it.
  if (phase === 'failed' || phase === 'noSession') {
    return (
      <div className="empty-state" role="alert">
        <span className="p-icon-resource-icon-assessment" aria-hidden="true" />
        <h2>{store.failure || texts.noSession}</h2>
        {phase === 'noSession' && <p>{manager?.failure ?? texts.noSessionInstructions}</p>}
        {phase === 'noSession' && manager && (
          <Button buttonType={1} text={texts.startSession} action={() => manager.retry()} />
        )}
      </div>
    )
  }
  if (phase === 'settings') {
    return (
      <DeliverySettings
        nameOfClass={state.sectionInfo?.title}
        sessionCode={state.sessionCode}
        assessmentSettings={store.storedSettings}
        hasLevels={store.assessmentData?.assessmentSections.some(({ leveled }) => leveled)}
        isStarting={store.isStarting}
        onSubmit={store.handleStartAssessmentDidClick}
      />
    )
  }
  // Only these three phases are left here, as the others have returned above.
  const headings = { running: texts.assessmentInProgress, paused: texts.assessmentPaused, ended: texts.assessmentEnded }
  // The type check below lets 0 through but not null or undefined. The number is also the timer's
  // key: when the store fetches 540 after 600, a new timer starts from 540 instead of the old one
  // counting on.
  const remainingTime = phase === 'ended' ? null : configuration?.remainingTime
  return (
    <section className="ov-assessment-presenter__status">
      <h2 aria-live="polite">{headings[phase]}</h2>
      {typeof remainingTime === 'number' && (
        <CountdownTimer
          key={remainingTime}
          icon="p-icon-clock-o"
          remainingTime={remainingTime}
          paused={store.isPaused}
        />
      )}
      {phase !== 'ended' && <SessionCode code={state.sessionCode} />}
      <div className="ov-assessment-presenter__controls">
        <Controls store={store} />
      </div>
    </section>
  )
})

const Controls = observer(function Controls({ store }: StoreProps) {
  const { phase, session, assessmentToken, isLocalApp, isPaused, showResultsViewer } = store
  const texts = lang.assessmentPresenter
  // Calls the action without arguments, so that nothing the button passes can reach a store
  // handler as a parameter.
  const button = (text: string, icon: string, action: () => unknown, buttonType: 1 | 2 = 2, look = '') => (
    <Button
      {...{ text, buttonType }}
      icon={`p-icon-${icon}`}
      wrapperCls={`mod-large ${look}`}
      action={() => action()}
    />
  )
  if (phase === 'ended') {
    // The shell's results button needs a session that can show them, and this delivery must still
    // be the last one. After a later activity with another token it disappears.
    if (isLocalApp)
      return (
        <>
          {session.showResults &&
            session.state.lastAssessmentToken === assessmentToken &&
            button(texts.showResults, 'results-bars', session.showResults)}
          {button(lang.core.header.exit, 'sign-out', store.handleExit, 1)}
        </>
      )
    // In this page's place: whoever came back to it could only start the assessment again.
    return button(
      texts.score,
      'pencil',
      () => AppRouter.replace(`/${ROUTES.RESULT_VIEWER}/${store.assessmentToken}`),
      1,
    )
  }
  // While the delivery runs or is paused, one button switches between pause and play, so only the
  // one that can take effect is offered.
  return (
    <>
      {!isLocalApp &&
        button(showResultsViewer ? texts.hideResults : texts.showResults, 'results-bars', store.toggleResultsViewer)}
      {isPaused
        ? button(texts.play, 'play', store.handleResumeAssessmentDidClick, 1)
        : button(texts.pause, 'pause', store.handlePauseAssessmentDidClick)}
      {button(texts.stop, 'stop', store.handleStopAssessmentDidClick, 2, 'caution')}
    </>
  )
})
