import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { getInstantPollLesson } from '#lesson/model/LessonFactory.ts'
import type { PollRequest } from '../../session/manager/startActivity.ts'
import { findPresentationRoute, presenterRoute } from '../../session/presenterRoute.ts'
import { requireConnection } from '../../session/requireConnection.ts'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import { SessionInProgressConfirmation } from '../../session/store/SessionInProgressConfirmation.ts'
import { WishedPoll } from '../../session/wishedPoll.ts'
import { labelKinds } from '../choose/openClassPanels.tsx'
import { namePollCard } from '../results/PollTypeNaming.ts'
import { PollService } from './PollService.ts'
import { ALL_POLL_KINDS, POLL_KINDS } from './pollKinds.ts'

/**
 * Asks the connected class, and opens the presenter on a card that gathers the answers: in the lesson that another device
 * presents, or in one of its own.
 */
export async function startQuickPoll({ pollType, pollOptions }: PollRequest): Promise<void> {
  const kind = ALL_POLL_KINDS.find((one) => one === pollType)
  if (!kind) throw lang.presenter.error.invalidPoll
  await requireConnection()
  await ClassSessionStore.refreshSession()
  const { sessionState } = ClassSessionStore
  const { tempLessonId, bluePrintLessonId, assessmentId } = sessionState
  const shown = !assessmentId && (tempLessonId || bluePrintLessonId) ? findPresentationRoute(sessionState) : undefined
  // The board goes on with its lesson, and shows the answers there.
  if (shown) {
    WishedPoll.set({ pollType, pollOptions })
    // Or the next lesson that she presents would begin with it.
    goTo(shown, WishedPoll.take)
    return
  }
  if (assessmentId && !(await isSureToStop())) return
  // No presenter keeps this page's poll up to date, and the school stops whatever runs.
  PollService.stopMasterPoll()
  const { text } = labelKinds()[kind]
  const name = nameLesson(text)
  const lesson = await getInstantPollLesson(POLL_KINDS[kind].key, pollOptions, { name }, namePollCard(text))
  // Not as a further device that only joins: whoever leaves this page decides on the poll and its lesson.
  goTo(presenterRoute('LESSON', lesson.id), () => PollService.stopPoll().catch(showSessionFailure))
}

/** A teacher who is asked about unsaved work on her page may stay there, where nothing shows the poll. */
function goTo(route: string, onStay: () => unknown): void {
  const end = () => {
    AppRouter.unbind('change', end)
    AppRouter.unbind('stay', stay)
  }
  const stay = () => {
    end()
    void onStay()
  }
  AppRouter.bind('change', end)
  AppRouter.bind('stay', stay)
  AppRouter.navigate(route)
}

const isSureToStop = () =>
  SessionInProgressConfirmation.showConfirmation('ASSESSMENT').then(
    () => true,
    () => false,
  )

/** For the drive and the class's past polls, where several stand below each other. */
function nameLesson(kindName: string): string {
  const date = DateFormatter.format(new Date(schoolNow()), 'MONTH_DATE_YEAR')
  return [lang.elementOpenClass.quickPoll.title, kindName, date].join(' - ')
}
