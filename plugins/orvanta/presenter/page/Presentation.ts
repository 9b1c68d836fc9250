import { autorun, reaction } from 'mobx'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LessonEditStore, LessonSessionStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { presentedCard } from '#lesson/commands/presentedCard.ts'
import { startPollInShell } from '#lesson/commands/startPollInShell.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { LessonEditingController } from '#lesson/editing/LessonEditingController.ts'
import { isHiddenCard, isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import { isOfOtherClass } from '#lesson/model/isOfOtherClass.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { showInStores } from '#lesson/stage/card/showInStores.ts'
import { SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import type { Stops } from '#ui-kit/media/FilePlayer.tsx'
import { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import type { Recipients } from '../session/manager/shareCard.ts'
import type { PollRequest } from '../session/manager/startActivity.ts'
import { showSessionFailure } from '../session/sessionFailures.ts'
import { WishedPoll } from '../session/wishedPoll.ts'
import { selectCard } from './navigate.ts'
import type { LessonParams } from './parseLessonRouteParams.ts'
import { StudentCards } from './StudentCards.ts'
import { withItsPictures } from './withItsPictures.ts'

/** One lesson for as long as a page presents it: its controller, its class session, and the stores that show them. */
export class Presentation {
  readonly params: LessonParams
  readonly controller: LessonEditingController
  /** None in the shell's local mode, whose session lives in another window. */
  readonly manager: PresenterSessionManager | undefined
  /** A further device of the teacher's, beside the board. */
  readonly isRemote: boolean
  /** Where the class has stopped films and sounds. */
  readonly stops: Stops = new Map()
  /** The teacher has agreed to go. */
  isLeft = false
  private readonly studentCards: StudentCards | undefined
  private readonly stopFollowing: () => void
  private readonly stopStepping: () => void

  constructor(lesson: Lesson, params: LessonParams, onChange: () => void) {
    const { isLocalApp, isWhiteboard, isJoining, paramType: sessionType, paramId: sessionParam } = params
    this.params = params
    this.isRemote = Boolean(isJoining) || matchMedia(DEVICE_QUERIES.PHONE).matches
    LessonEditStore.reset()
    LessonEditStore.setExcludeSections(true)
    LessonToolStore.reset()
    LessonToolStore.setShowCarousel(true)
    this.controller = new LessonEditingController({
      lesson,
      isLocalApp,
      isWhiteboard,
      isPresenter: true,
      isRemote: this.isRemote,
      onChange: () => {
        showInStores(this.controller)
        presentedCard.keep(lesson.id, this.controller.getCurrentCard(), params.paramId)
        onChange()
      },
    })
    // Nobody is told yet: a device that presents this lesson already decides on the card.
    void this.controller.cardSelect({ cardId: this.findFirstCard()?.id, replaceSelection: true }, false)
    if (isLocalApp) DesktopBridge.lessonService?.setLessonManager(this.controller)
    const { lesson: shown, isRemote, onCardEvent } = this
    const session = { lesson: shown, isRemote, isJoining, sessionType, sessionParam, onCardEvent }
    const manager = isLocalApp ? undefined : new PresenterSessionManager(session)
    this.manager = manager
    this.studentCards = manager && new StudentCards(manager, this.sendStudentCard)
    const wished = manager && WishedPoll.take()
    if (wished) void this.askWished(wished)
    this.stopFollowing = autorun(() => {
      const trackerId = manager?.state.sessionTrackerId
      if (trackerId && trackerId !== LessonSessionStore.trackerId) this.stops.clear()
      LessonSessionStore.begin(trackerId)
      LessonSessionStore.setSessionActivity(manager?.state.sessionActivity)
    })
    this.stopStepping = reaction(
      () => this.isRemote && manager?.status === 'unavailable',
      (isAside) => this.controller.presence.stepAside(isAside),
    )
  }

  /** The board follows to the answers. */
  private async askWished(request: PollRequest): Promise<void> {
    try {
      // Only then is it known which card the board shows.
      await Promise.all([this.manager?.ready, this.controller.started])
      await this.startPoll(request)
      const card = this.controller.getCurrentCard()
      if (card) await selectCard(this.onCardEvent, card)
    } catch (reason) {
      showSessionFailure(reason)
    }
  }

  get lesson(): Lesson {
    return this.controller.getLesson()
  }

  /** Also when that was before the page was loaded anew. */
  get isChanged(): boolean {
    flushPendingChanges()
    return this.controller.changedAt !== undefined || Boolean(this.lesson.isWrittenOn)
  }

  /** Whether the school has all that was done here. */
  get isStored(): boolean {
    return this.lesson.editAccess !== false && this.controller.pendingSaves === 0
  }

  /** The teacher presents the lesson on another device too, which goes on when this page is left. */
  get isBesideBoard(): boolean {
    const me = this.controller.getUserSessionId()
    const others = Object.values(this.controller.collabState.users).filter((one) => one.collaborationSessionId !== me)
    return this.isRemote && others.some(({ globalId }) => globalId === UserStore.userId())
  }

  /** Something of the teacher's would be lost, or would go on by itself, if the page were just left. */
  get holdsTeacher(): boolean {
    if (this.isBesideBoard) return false
    return Boolean(this.manager?.activityInProgress || (this.lesson.temporary && this.isChanged))
  }

  readonly onCardEvent = (event: EditEvent) => this.controller.handleCardEvent(event)
  readonly onComponentEvent = (event: EditEvent) => this.controller.handleComponentEvent(event)

  /** Learners fetch the card by its id where the school has it just as the teacher sees it. */
  readonly shareCard = async (card: Card, groups: Recipients['groups'] = [], users: Recipients['users'] = []) => {
    this.studentCards?.leaveOut()
    flushPendingChanges()
    const shown = await withItsPictures(() => findCardById(this.lesson, card.id) ?? card)
    const namesThisComputer = JSON.stringify(shown).includes(location.origin)
    await this.requireManager().shareCard(shown, groups, users, !this.isStored || namesThisComputer)
  }

  private readonly sendStudentCard = async (card: Card) => {
    // The device on which the teacher has leafed also knows what she has sent from there.
    if (!this.controller.presence.isFollowing) await this.shareCard(card).catch(showSessionFailure)
  }

  readonly startPoll = async (request: PollRequest, card?: Card) => {
    flushPendingChanges()
    const asked = card ?? this.controller.getCurrentCard()
    return this.params.isLocalApp ? startPollInShell(request, asked) : this.requireManager().startPoll(request, asked)
  }

  /** The next presentation of this lesson begins at its start, unless it leads back to what is left running. */
  forgetPlace(): void {
    this.isLeft = true
    this.controller.destroy()
    if (!this.manager?.activityInProgress) presentedCard.forget(this.lesson.id, this.params.paramId)
  }

  destroy(): void {
    this.stopFollowing()
    this.stopStepping()
    this.studentCards?.destroy()
    this.manager?.destroy()
    this.controller.destroy()
    LessonSessionStore.reset()
    LessonEditStore.reset()
  }

  private findFirstCard(): Card | undefined {
    const { lesson, params } = this
    const isPassed = (card: Card) => isOfOtherClass(lesson, card, LessonSessionStore.trackerId)
    const isShown = (card: Card) => !isSegmentCard(card) && !isHiddenCard(card) && !isPassed(card)
    return presentedCard.find(lesson, params.paramId) ?? lesson.cards.find(isShown) ?? lesson.cards.at(-1)
  }

  private requireManager(): PresenterSessionManager {
    if (!this.manager) throw SESSION_REFUSALS.notActive
    return this.manager
  }
}
