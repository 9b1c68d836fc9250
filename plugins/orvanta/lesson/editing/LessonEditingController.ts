import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { HouseIdPool } from '#foundation/users/HouseIdPool.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { LESSON_EVENT } from '../commands/LESSON_EVENT_TABLES.ts'
import { LessonSessionStore } from '../commands/lessonToolStores.ts'
import type { Component, NewComponent } from '../model/Component.ts'
import { isPollCard, isSegmentCard } from '../model/cardKinds.ts'
import { findCardById, getAllCards } from '../model/findCardById.ts'
import type { Card, Lesson } from '../model/Lesson.ts'
import { diffLessons } from '../model/messages/diffLessons.ts'
import { withoutPlayed } from '../model/played.ts'
import type { EditData, EditEvent } from './EditEvent.ts'
import type { HistoryRecord } from './EditHistory.ts'
import { isPlaying, isUncovering } from './isPlaying.ts'
import { LessonSession } from './LessonSession.ts'
import { CARD_OPERATIONS } from './operations/cardOperations.ts'
import { changeHistory, commitPossible } from './operations/changeHistory.ts'
import {
  COMPONENT_OPERATIONS,
  getFocusOnCreateComponent,
  type Operation,
  setCurrentSelection,
} from './operations/componentOperations.ts'
import { LESSON_OPERATIONS } from './operations/lessonOperations.ts'
import type { CardSelection } from './Presence.ts'
import { readPresence } from './readPresence.ts'

export type { LessonEditingParams } from './LessonEditingParams.ts'

type SessionActivity = Parameters<typeof LessonSessionStore.setSessionActivity>[0]

/**
 * The `lessonManager` of a page: turns edit events into changes that are shown at once, stored, shared with
 * co-editors and can be undone. An edit is made before its call returns; a refusal rejects with a text.
 */
export class LessonEditingController extends LessonSession {
  readonly driveDirectory = this.params.driveDirectory
  /** How large each card was last shown, by its id. */
  readonly cardDimensions = new Map<string, Partial<Size>>()
  /** The class session that a whiteboard has heard of last, and in which its polls ran. */
  private classSession: string | undefined
  private isSolving = false
  private readonly pollSessions = new Map<string, string | undefined>()

  /** Resolves with the card or the component that the event has made. */
  readonly handleCardEvent = async (event: EditEvent, fromHistory = false): Promise<unknown> => {
    const { cardId = '', width, height, isRedo } = event.data ?? {}
    if (event.type === CARD_EVENT.HISTORY_CHANGE) return this.changeHistory(isRedo)
    if (event.type === CARD_EVENT.PRESENTATION_CHANGED) this.cardDimensions.set(cardId, { width, height })
    return this.run(CARD_OPERATIONS[event.type], event, fromHistory)
  }

  readonly handleComponentEvent = async (event: EditEvent, fromHistory = false): Promise<unknown> =>
    this.run(COMPONENT_OPERATIONS[event.type], event, fromHistory)

  readonly handleLessonEvent = async (event: EditEvent, fromHistory = false): Promise<unknown> => {
    if (!Object.hasOwn(LESSON_OPERATIONS, event.type)) throw `not sure how to handle: ${event.type}`
    return this.run(LESSON_OPERATIONS[event.type], event, fromHistory)
  }

  changeHistory(isRedo = false): Promise<void> {
    return changeHistory(this, isRedo)
  }

  /**
   * From now on, whoever moves something only plays with the lesson, unless they solve it. A presenter's page does so from its
   * start.
   */
  startPlaying({ isSolving = false } = {}): void {
    this.isSolving = isSolving
    this.playground ??= new Map()
    this.link.board ??= `preview-${generateHouseId()}`
  }

  /** The page shows the lesson again as it is kept, so nobody has to store it anew. */
  endPlaying(): void {
    const messages = diffLessons(this.lesson, this.keptLesson)
    this.operate(() => commitPossible(this, messages), { step: null, played: true, isShowing: true })
    this.playground = undefined
    this.link.board = undefined
  }

  /** The lesson without what this page has only played with. */
  get keptLesson(): Lesson {
    return this.playground ? withoutPlayed({ lesson: this.lesson, changes: this.playground }) : this.lesson
  }

  async cardSelect(selection: CardSelection, shouldTransmit = true): Promise<void> {
    this.operate(() => this.presence.selectCard(selection, shouldTransmit))
  }

  setDefaultCardSelection(): Promise<void> {
    const { cards } = this.lesson
    const card = cards.find((one) => !isSegmentCard(one)) ?? cards[0]
    return this.cardSelect({ cardId: card?.id, replaceSelection: true, isUnchosen: true })
  }

  async clearCurrentSelection(): Promise<void> {
    this.operate(() => this.presence.clearComponents())
  }

  setCurrentSelection(cardId: string, components: EditData['components']): void {
    this.operate(() => setCurrentSelection(this, cardId, components))
  }

  getFocusOnCreateComponent(components: readonly NewComponent[]): NewComponent[] {
    return getFocusOnCreateComponent(components)
  }

  activateToolPanel(data: EditData): Promise<unknown> {
    return this.handleLessonEvent({ type: LESSON_EVENT.TOOL_ACTIVATE_PANEL, data })
  }

  deactivateToolPanel(data: EditData = {}): Promise<unknown> {
    return this.handleLessonEvent({ type: LESSON_EVENT.TOOL_DEACTIVATE_PANEL, data })
  }

  lessonThemeUpdate(data: Pick<EditData, 'themeId'>): Promise<unknown> {
    return this.handleLessonEvent({ type: LESSON_EVENT.THEME_CHANGED, data })
  }

  lessonAspectRatioUpdate(data: { cardAspectRatio: string }): Promise<unknown> {
    return this.handleLessonEvent({ type: LESSON_EVENT.CARD_RATIO_CHANGED, data })
  }

  /** Starts a fresh whiteboard: the first card alone, in a lesson with a new id. */
  async resetAsWhiteboard(): Promise<void> {
    const [id] = await HouseIdPool.get(1).catch((error) => {
      ErrorLog.error('LessonEditingController -> resetAsWhiteboard', error)
      return []
    })
    const ids = id && { id, originalLessonId: id, lessonContainerFolder: id }
    this.operate(
      () => {
        const { name: _, ...lesson } = this.lesson
        this.link.lesson = { ...lesson, cards: lesson.cards.slice(0, 1), ...ids }
        this.lessonEditingState.currentCardId = undefined
        this.history.clear()
        this.presence.forget()
      },
      { silent: !id },
    )
  }

  /** Takes the whiteboard's unused first card away, and goes to the newest poll. */
  async startAsPollResults(): Promise<void> {
    const newestFirst = (a: Card, b: Card) =>
      (b.tempCreatedOn ?? 0) - (a.tempCreatedOn ?? 0) || (b.createdOn ?? 0) - (a.createdOn ?? 0)
    const [newest] = this.pollCards.sort(newestFirst)
    if (!newest) return
    this.operate(() => {
      this.presence.selectCard({ cardId: newest.id, replaceSelection: true })
      for (const { id, components, _to_be_removed_by_whiteboard: isPlaceholder } of this.lesson.cards) {
        if (isPlaceholder && components.length === 0) this.commit({ type: 'cardRemove', data: { id } })
      }
    })
  }

  /** Gives a poll that the class session has started its place in the lesson. */
  async updatePollCardWithSession(
    state?: { sessionToken?: string; sessionActivity?: SessionActivity } | null,
  ): Promise<void> {
    const activity = state?.sessionActivity
    this.classSession = state?.sessionToken ?? this.classSession
    LessonSessionStore.showTo(this.classSession)
    LessonSessionStore.setSessionActivity(activity)
    const pollId = activity?.questionSetMode === CONSTANTS.QUESTION_SET_MODE.POLL ? activity.id : undefined
    const showsPoll = ({ components }: Card) => components.some(({ blob }) => blob.bubbleMetadata?.pollId === pollId)
    if (!pollId) return
    this.pollSessions.set(pollId, this.classSession)
    if (getAllCards(this.lesson).some(showsPoll)) return
    const current = this.getCurrentCard()
    const hasOwnCard = current !== undefined && this.isOfClassBefore(current)
    await this.handleCardEvent({ type: CARD_EVENT.ADD_POLL, data: { pollId, hasOwnCard } })
  }

  /** The cards with polls, but for those of a class before. */
  get pollCards(): Card[] {
    return this.lesson.cards.filter((card) => isPollCard(card) && !this.isOfClassBefore(card))
  }

  private isOfClassBefore({ components }: Card): boolean {
    const polls = components.flatMap(({ blob }) => blob.bubbleMetadata?.pollId ?? [])
    const known = polls.filter((id) => this.pollSessions.has(id))
    return known.length > 0 && known.every((id) => this.pollSessions.get(id) !== this.classSession)
  }

  get undo(): HistoryRecord[] {
    return this.history.undo
  }

  get redo(): HistoryRecord[] {
    return this.history.redo
  }

  get collabState() {
    return this.presence.state
  }

  /** This page's session id while it waits for a card's notes. */
  get cardNotesOpen(): string | undefined {
    return this.panels.isWaiting ? this.presence.me : undefined
  }

  /** Own changes that the server hasn't confirmed yet. */
  get pendingSaves(): number {
    return this.link.pending
  }

  readonly hasUndo = () => this.undo.length > 0
  readonly hasRedo = () => this.redo.length > 0
  readonly getLesson = (): Lesson => this.lesson
  readonly getCurrentCard = (): Card | undefined => this.lessonEditingState.currentCard
  readonly getCurrentComponents = (): Component[] => this.lessonEditingState.currentComponents
  readonly getCurrentUserSelection = (): Card[] => this.getActiveCards()
  readonly getCardRendererMessages = () => this.cardUpdateMessages
  readonly getUserSessionId = (): string => this.presence.me
  readonly getSyncCard = () => this.collabState.syncCardId
  readonly getUsers = () => this.views.users
  readonly getUsersCardSelections = () => this.views.cardSelections
  readonly getOtherUserComponentSelections = () => this.views.otherComponentSelections
  readonly getToolSelections = () => this.views.toolSelections

  /** The cards that this user is on, the one being edited first. */
  getActiveCards(): Card[] {
    const current = this.getCurrentCard()
    const cards = this.presence.myCardIds.flatMap((id) => findCardById(this.lesson, id) ?? [])
    return cards.sort((a, b) => Number(b === current) - Number(a === current))
  }

  private get views() {
    return readPresence(this.collabState, this.presence.me)
  }

  private run(operation: Operation | undefined, event: EditEvent, fromHistory: boolean): unknown {
    if (!operation) return undefined
    const played = this.playground !== undefined && isPlaying(event) && (!this.isSolving || isUncovering(event))
    // What was tried in the preview is taken back at its end.
    const isNoStep = fromHistory || event.skipHistory || (played && !this.params.isPresenter)
    const work = () => operation(this, event.data ?? {}, event)
    const before = this.lesson
    const result = this.operate(work, {
      silent: event.ignoreChangeNotification,
      step: isNoStep ? null : event,
      played,
      isShowing: Boolean(event.skipHistory && event.isPlayed),
    })
    if (event.grownText) this.history.noteGrowth(event.grownText, { before, after: this.lesson })
    return result
  }
}
