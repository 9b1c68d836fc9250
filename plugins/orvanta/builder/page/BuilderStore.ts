import { makeObservable, observableRef, runInAction, when } from 'mobx'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LESSON_EVENT } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { LessonActiveCardStore } from '#lesson/commands/lessonToolStores.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { LessonEditingController, type LessonEditingParams } from '#lesson/editing/LessonEditingController.ts'
import type { Component } from '#lesson/model/Component.ts'
import { cardsLeft } from '#lesson/model/cardsLeft.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card, Lesson, NewLesson } from '#lesson/model/Lesson.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { cleanUpActions } from './cleanUpActions.ts'
import type { BuilderConfig, BuilderRoute } from './readBuilderRoute.ts'

/** The panel that the controller has opened, and what it was opened for. */
export interface ActiveTool {
  name: string
  cardId?: string
  component?: Component
}

export type BuilderState = ReturnType<typeof readState>

/** An echo usually takes a few milliseconds: whoever leaves just after an edit isn't asked about it. */
const ECHO_PATIENCE = 1500

/** One lesson that is open in the builder: owns its controller, and holds what the views show of it. */
export class BuilderStore {
  readonly lessonManager: LessonEditingController
  readonly isLocalApp: boolean
  readonly isWhiteboard: boolean
  /** Unset until the controller has reported for the first time. */
  state: BuilderState | undefined = undefined
  activeTool: ActiveTool | undefined = undefined
  /** The teacher wants the notes of a card, which a co-editor holds. */
  isWaitingForNotes = false
  /** Edits that the server hasn't echoed yet. */
  pendingSaves = 0
  /** What was typed last is on this page only. */
  hasRefusedText = false
  togglePreviewer = false
  /** The views that follow a navigation and a picked component. */
  readonly listeners: Pick<LessonEditingParams, 'onNavigate' | 'onPick'> = {}

  constructor(lesson: NewLesson, route: BuilderRoute, config: BuilderConfig) {
    this.isLocalApp = Boolean(config.isLocalApp)
    this.isWhiteboard = Boolean(config.isWhiteboard)
    makeObservable(this, {
      state: observableRef,
      activeTool: observableRef,
      isWaitingForNotes: observableRef,
      pendingSaves: observableRef,
      hasRefusedText: observableRef,
      togglePreviewer: observableRef,
    })
    const manager = new LessonEditingController({
      lesson,
      mode: CONSTANTS.LESSON.MODE.BUILDER,
      isLocalApp: this.isLocalApp,
      isWhiteboard: this.isWhiteboard,
      driveDirectory: route.directoryId,
      onChange: () => this.followController(),
      onPendingSavesDidChange: (by) => this.change({ pendingSaves: this.pendingSaves + by }),
      onTextsRefused: (hasRefusedText) => this.change({ hasRefusedText }),
      onActiveToolChanged: (name, card, component) => {
        const cardId = typeof card === 'string' ? card : card?.id
        const activeTool = name ? { name, cardId, component } : undefined
        this.change({ activeTool, isWaitingForNotes: Boolean(manager.cardNotesOpen) })
      },
      onNavigate: (card, request) => this.listeners.onNavigate?.(card, request),
      onPick: (component) => this.listeners.onPick?.(component),
    })
    this.lessonManager = manager
    this.shell?.setLessonManager(manager)
    const cardId = route.cardId ?? cardsLeft.get(manager.lesson.id)
    cardsLeft.delete(manager.lesson.id)
    const isKnown = findCardById(manager.lesson, cardId)
    void (isKnown ? manager.cardSelect({ cardId }) : manager.setDefaultCardSelection())
  }

  get isSaving(): boolean {
    return this.pendingSaves > 0 || comingEdits.isComing
  }

  get readOnly(): boolean {
    return this.state?.lesson.editAccess === false
  }

  /** The desktop shell's lesson service, where it keeps this lesson. */
  get shell() {
    return this.isLocalApp && DesktopBridge.isDesktopApp() ? DesktopBridge.lessonService : undefined
  }

  /** A change of the cards never overtakes ink or text that the stage still holds. */
  readonly handleCardEvent = async (event: EditEvent): Promise<unknown> => {
    // The steps to undo are the builder's, which nobody sees there.
    if (this.togglePreviewer && event.type === CARD_EVENT.HISTORY_CHANGE) return undefined
    if (event.type !== CARD_EVENT.PRESENTATION_CHANGED) this.flushPendingComponentChanges()
    return this.lessonManager.handleCardEvent(event)
  }

  /** Actions that name what has gone or moved are brought up to date in the same step of undo. */
  readonly handleComponentEvent = (event: EditEvent): Promise<unknown> => {
    const { handleComponentEvent } = this.lessonManager
    const result = handleComponentEvent(event)
    const cleaning = !this.togglePreviewer && cleanUpActions(this.lessonManager.lesson, event)
    if (cleaning) void sendEdit(handleComponentEvent, cleaning)
    return result
  }

  readonly handleLessonEvent = (event: EditEvent): Promise<unknown> => {
    this.flushPendingComponentChanges()
    return this.lessonManager.handleLessonEvent(event)
  }

  flushPendingComponentChanges(): void {
    const { lesson, history } = this.lessonManager
    flushPendingChanges()
    // What was still held is a step of its own, not a part of the one that follows.
    if (this.lessonManager.lesson !== lesson) history.closeStep()
  }

  openPanel(toolName: string): Promise<void> {
    const [card] = this.lessonManager.getActiveCards()
    return this.sendLessonEvent({ type: LESSON_EVENT.TOOL_ACTIVATE_PANEL, data: { toolName, card, cardId: card?.id } })
  }

  readonly closePanel = (): void => {
    if (!this.activeTool && !this.isWaitingForNotes) return
    void this.sendLessonEvent({ type: LESSON_EVENT.TOOL_DEACTIVATE_PANEL, data: { toolName: this.activeTool?.name } })
  }

  /** For those who need no result: a refusal is shown. */
  sendLessonEvent(event: EditEvent): Promise<void> {
    return sendEdit(this.handleLessonEvent, event)
  }

  readonly handlePreviewDidToggle = (_?: unknown, next = !this.togglePreviewer): void => {
    const manager = this.lessonManager
    this.flushPendingComponentChanges()
    manager.endPlaying()
    // Only there does an exercise look and act as one, so students do their homework in it.
    if (next) manager.startPlaying({ isSolving: UserStore.isStudent() })
    this.closePanel()
    this.shell?.onPreviewDidToggle(next)
    const [first, second] = manager.getCurrentUserSelection()
    if (!first) void manager.setDefaultCardSelection()
    else if (second) void manager.cardSelect({ cardId: first.id, replaceSelection: true })
    this.change({ togglePreviewer: next })
  }

  /**
   * Sends what the stage still holds, and tells whether the server has confirmed everything a moment later. Who is leaving
   * needn't wait for a picture that is still being stored: it follows by itself.
   */
  async saveAll({ isLeaving = false } = {}): Promise<boolean> {
    this.flushPendingComponentChanges()
    const isSaved = () => (isLeaving ? this.pendingSaves <= 0 : !this.isSaving)
    return when(() => isSaved() || this.hasRefusedText, { timeout: ECHO_PATIENCE }).then(
      () => !this.hasRefusedText,
      () => false,
    )
  }

  destroy(): void {
    this.lessonManager.destroy()
    LessonActiveCardStore.setCard(undefined, [])
  }

  private followController(): void {
    const state = readState(this.lessonManager, this.isWhiteboard)
    runInAction(() => {
      this.state = state
      LessonActiveCardStore.setCard(state.lesson, state.lesson.cards, state.activeCards[0])
    })
  }

  private change(fields: Partial<BuilderStore>): void {
    runInAction(() => Object.assign(this, fields))
  }
}

function readState(manager: LessonEditingController, isWhiteboard: boolean) {
  const lesson: Lesson = manager.lesson
  const selected: Card[] = manager.getActiveCards()
  return {
    lesson,
    activeCards: selected.length === 0 && isWhiteboard ? lesson.cards.slice(1, 2) : selected,
    selectedComponents: manager.getCurrentComponents(),
    users: manager.getUsers(),
    userSessionId: manager.getUserSessionId(),
    userCardSelections: manager.getUsersCardSelections(),
    userComponentSelections: manager.getOtherUserComponentSelections(),
    toolSelections: manager.getToolSelections(),
    cardUpdateMessages: manager.getCardRendererMessages(),
    hasUndo: manager.hasUndo(),
    hasRedo: manager.hasRedo(),
  }
}
