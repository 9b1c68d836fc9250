import '../learner.css'
import { observer } from 'mobx-react-lite'
import { type RefObject, Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { useCover } from '#foundation/routing/useCover.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { stopSounds } from '#lesson/model/actions/sounds.ts'
import { Reconnecting } from '#presenter/session/Reconnecting.tsx'
import { SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import { type Focusable, focused, openField } from '#ui-kit/focus/FocusPlace.ts'
import { ModuleContainer } from '#ui-kit/layout/ModuleContainer.tsx'
import { OffCanvasPage } from '#ui-kit/layout/OffCanvasPage.tsx'
import { silence } from '#ui-kit/media/silence.ts'
import { joinRoute } from '../learnerRoutes.ts'
import type { AssessmentViewHandle } from '../learnerViews.ts'
import { LearnerClassHeader } from '../parts/LearnerClassHeader.tsx'
import { PageVisibilityTracker } from '../parts/PageVisibilityTracker.ts'
import { describeJoinRefusal } from '../session/describeJoinRefusal.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { useGuests } from '../useGuests.ts'
import { Farewell, LearnerOverlay } from './idleViews.tsx'
import { dropQuestion, isSureToLeave } from './isSureToLeave.ts'
import { LearnerClass } from './LearnerClass.ts'
import type { Display } from './LearnerScreen.ts'
import { PrimaryDisplay, SidePanel } from './learnerDisplays.tsx'
import { showWholePage } from './showWholePage.ts'

const NO_CLASS = 'no class'

export interface LearnerClassPageProps extends RouteProps {
  /** Counts where the path names no code. */
  classCode?: string
  config?: { selfPaced?: boolean }
}

/** A student's side of a live class, or of an assessment at their own pace. */
export default function LearnerClassPage({ params, classCode = '', config }: LearnerClassPageProps) {
  const isSelfPaced = Boolean(config?.selfPaced)
  const code = isSelfPaced ? '' : params[0] || classCode
  const [studentTrackerId, trackerId, studentAssignmentId] = isSelfPaced ? params : []
  const [stay, setStay] = useState<LearnerClass>()
  const [isStranger, setIsStranger] = useState(false)
  useGuests()

  useEffect(() => {
    const isKnown = LearnerSessionManager.isKnownAt(code)
    setIsStranger(!isKnown)
    if (!isKnown) return
    const page = new AbortController()
    const turnAway = (reason: unknown) => refuse(reason, code, page.signal)
    const opened = new LearnerClass(turnAway)
    const sleepTracker = new PageVisibilityTracker()
    setStay(opened)
    enter(opened, code, studentTrackerId, trackerId).catch(turnAway)
    return () => {
      page.abort()
      opened.close()
      sleepTracker.destroy()
    }
  }, [code, studentTrackerId, trackerId])

  if (isStranger) return <Redirect to={joinRoute(code)} />
  return stay && <LearnerClassView stay={stay} didComeFromAssignment={Boolean(studentAssignmentId)} />
}

async function enter(stay: LearnerClass, code: string, studentTrackerId?: string, trackerId?: string) {
  if (code) await stay.join(code)
  else if (studentTrackerId && trackerId) await stay.joinSelfPaced(studentTrackerId, trackerId)
  else throw NO_CLASS
}

function describe(reason: unknown): string {
  if (reason === NO_CLASS) return lang.login.errors.classDoesNotExist
  const refusal = describeJoinRefusal(reason, LearnerSessionManager.isListed)
  if (!refusal) ErrorLog.warn('LearnerClassPage -> enter', reason)
  return refusal ?? lang.learner.error.general
}

function refuse(reason: unknown, code: string, page: AbortSignal): void {
  if (page.aborted) return
  const text = describe(reason)
  if (code) LearnerSessionManager.forget()
  clearNotices()
  if (reason === SESSION_REFUSALS.nameInUse) {
    // It says what to do with the names that stand there.
    showError(text, 0)
    AppRouter.replace(joinRoute(code))
  } else showNotice({ type: 'error', text, timeout: 5000, onHidden: () => page.aborted || leave(code && joinRoute()) })
}

function leave(otherwise?: string): void {
  if (!LearnerSessionManager.userId) AppRouter.replace(joinRoute())
  else leavePage(otherwise)
}

interface ViewProps {
  stay: LearnerClass
  didComeFromAssignment: boolean
}

const LearnerClassView = observer(function LearnerClassView({ stay, didComeFromAssignment }: ViewProps) {
  const { screen, communicator } = stay
  const { display, secondaryDisplay, loading, paused, farewell } = screen
  const assessmentView = useRef<AssessmentViewHandle>(undefined)
  const main = useRef<HTMLDivElement>(null)
  const writtenIn = useRef<Focusable>(undefined)
  const { LAYOUT } = ModuleContainer
  const isCovered = paused || loading
  const isSmall = useMediaQuery(MEDIA_QUERIES.SMALL)
  const pollId = display.kind === 'POLL' && display.poll.id
  // The notes would cover the question.
  useEffect(() => {
    if (pollId && isSmall) screen.closeCollapsible()
  }, [pollId, isSmall, screen])
  useEffect(() => {
    if (!paused) return
    silence()
    stopSounds()
  }, [paused])
  const handleExit = () => {
    stay.close()
    if (stay.place) LearnerSessionManager.forget()
    // An assignment has opened a window for this page.
    if (didComeFromAssignment) window.close()
    leave()
  }
  const exitWhenSure = async () => {
    if (assessmentView.current) assessmentView.current.exit()
    else if (await isSureToLeave(display.kind === 'ASSESSMENT' ? 'assessment' : 'class')) handleExit()
  }
  // A swipe from a phone's edge is a step back, too, and would lead out of the class.
  useCover(!farewell, exitWhenSure)
  const arrival = arrivalOf(display)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a question that came of a stray swipe would hide what the teacher does next, but not what was only on its way
  useEffect(() => (loading ? undefined : dropQuestion), [arrival, loading, paused, farewell])
  // The teacher may open the class again at once.
  if (farewell) return <Farewell reason={farewell} onLeave={() => leave(joinRoute())} />
  return (
    <OffCanvasPage wrapperCls="l-wrapper" className="ov-learner">
      {display.kind !== 'ASSESSMENT' && (
        <LearnerClassHeader
          layoutRole={OffCanvasPage.LAYOUT.HEADER}
          studentName={LearnerSessionManager.userName}
          didComeFromAssignment={didComeFromAssignment}
          notebookVisible={UserStore.actor() !== null && UserStore.hasPermission('NOTES_ACCESS')}
          paused={paused}
          onExitDidClick={exitWhenSure}
          onNotesDidClick={() => screen.toggleCollapsible('NOTES')}
        />
      )}
      <ModuleContainer
        layoutRole={OffCanvasPage.LAYOUT.MODULE}
        showCollapsible={Boolean(secondaryDisplay)}
        hasModuleOverlay={isCovered}
        handlePrimaryColOverlayDidClick={screen.closeCollapsible}
      >
        <Slot layoutRole={LAYOUT.PRIMARY}>
          <div ref={main} key={display.kind} className="ov-learner__main mod-no-focus" tabIndex={-1} inert={isCovered}>
            {!isCovered && <Writing {...{ main, writtenIn }} />}
            <Suspense fallback={<LearnerOverlay isPaused={false} />}>
              <PrimaryDisplay
                stay={stay}
                assessmentView={assessmentView}
                onAssessmentFinish={didComeFromAssignment ? handleExit : stay.finishAssessment}
                onExit={handleExit}
              />
              {display.kind !== 'ASSESSMENT' && <Arrival key={arrival} {...{ main, display, isCovered }} />}
            </Suspense>
          </div>
          <Reconnecting isTrying={screen.isTrying || communicator?.isRetrying} />
        </Slot>
        {secondaryDisplay && (
          <Slot layoutRole={LAYOUT.SECONDARY}>
            <Suspense>
              <SidePanel stay={stay} assessmentView={assessmentView} />
            </Suspense>
          </Slot>
        )}
        <Slot layoutRole={LAYOUT.MOD_OVERLAY_COMPONENT}>
          <LearnerOverlay isPaused={paused} />
        </Slot>
      </ModuleContainer>
    </OffCanvasPage>
  )
})

interface ArrivalProps {
  main: RefObject<HTMLDivElement | null>
  display: Display
  isCovered: boolean
}

interface WritingProps {
  main: RefObject<HTMLDivElement | null>
  writtenIn: RefObject<Focusable | undefined>
}

/** A pause takes the field from who writes an answer. They go on there once it is over, unless they have gone elsewhere. */
function Writing({ main, writtenIn }: WritingProps) {
  useLayoutEffect(() => {
    if (writtenIn.current?.isConnected && !holderBy(main)) writtenIn.current.focus({ preventScroll: true })
    return () => {
      const field = openField()
      // Notes beside it aren't paused.
      writtenIn.current = field && main.current?.contains(field) ? field : undefined
    }
  }, [main, writtenIn])
  return null
}

/** What has the focus. Around all that is shown, it is only where the page has put it after a pause, as near as it could. */
function holderBy(main: RefObject<HTMLDivElement | null>): Focusable | undefined {
  const holder = focused()
  return holder?.contains(main.current) ? undefined : holder
}

/**
 * What the teacher sends comes without a press of the learner's. Drawn with it, this gives it the focus, so that a screen
 * reader reads it; but who writes an answer or notes goes on, and only hears of it. After a pause it is nothing new.
 */
function Arrival({ main, display, isCovered }: ArrivalProps) {
  const [isMissed, setIsMissed] = useState(false)
  const isKnown = useRef(false)
  useEffect(() => {
    if (isCovered) return setIsMissed(false)
    const holder = holderBy(main)
    if (isKnown.current && holder) return
    if (!isKnown.current) showWholePage()
    isKnown.current = true
    const isBeside = holder && !main.current?.contains(holder) && !holder.closest('header')
    if (isBeside || openField()) return setIsMissed(true)
    // A card's tools come before it.
    const place = main.current?.querySelector<HTMLElement>('.ov-learner-card__room') ?? main.current
    holder?.blur()
    place?.setAttribute('tabindex', '-1')
    place?.focus({ preventScroll: true })
  }, [main, isCovered])
  return (
    <p role="status" className="ov-hidden-label">
      {isMissed && display.kind !== 'IDLE' && lang.learner.session.arrived}
    </p>
  )
}

/** Stays the same when the same thing is read or drawn again. */
function arrivalOf(display: Display): string | undefined {
  if (display.kind === 'CARD') return display.stamp
  if (display.kind === 'POLL') return display.poll.id
  return display.kind === 'ASSESSMENT' ? display.assessment.assessmentToken : display.kind
}

function Slot({ children }: React.PropsWithChildren<{ layoutRole: string }>) {
  return children
}
