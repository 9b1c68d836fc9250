import { lang } from '#foundation/locale/lang.ts'
import { MessageKeys } from '#foundation/locale/MessageKeys.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { TOOL_NAME } from '../commands/LESSON_EVENT_TABLES.ts'
import type { Component } from '../model/Component.ts'
import { findCardById } from '../model/findCardById.ts'
import type { Card } from '../model/Lesson.ts'
import { CollabStateHelper as Helper, type Hold, PANELS, toHoldMessage } from './CollabStateHelper.ts'
import type { EditData } from './EditEvent.ts'
import type { LessonSession } from './LessonSession.ts'

/** Panels that any number of editors may have open, and that only want to know the card. */
const FREE_TOOLS: readonly unknown[] = [
  TOOL_NAME.DRIVE,
  TOOL_NAME.ADD_CARD_TO_LESSON,
  TOOL_NAME.EMBEDDABLE,
  TOOL_NAME.SHARE_URL,
  TOOL_NAME.PRINT,
  TOOL_NAME.WIDGETS,
]

/** Opens and closes the page's tool panels. Those that co-editors mustn't use at the same time are held first. */
export class ToolPanels {
  private readonly session: LessonSession
  /** This page's wish for notes that another holds. */
  private waiting: { hold: Hold; wake(isFree: boolean): void } | undefined
  /** Counts the wishes, so that an answer to an earlier one opens nothing. */
  private turn = 0

  constructor(session: LessonSession) {
    this.session = session
  }

  get isWaiting(): boolean {
    return this.waiting !== undefined
  }

  async activate({ toolName, card: given, component, cardId }: EditData): Promise<void> {
    const { lesson, shell, lessonEditingState } = this.session
    const card = findCardById(lesson, given?.id) ?? (given as Card | undefined)
    if (this.releaseAll())
      Promise.resolve(this.report(null)).catch((error) => ErrorLog.error('ToolPanels -> activate', error))

    const type = findPanel(toolName)
    if (type === 'cardNoteSelect' || type === 'cardBackgroundSelect') {
      await this.open({ type, id: card?.id ?? cardId ?? lessonEditingState.currentCard?.id })
    } else if (type) await this.open({ type })
    else if (toolName === TOOL_NAME.CHANGE_BACKGROUND_LOCAL) await shell?.handleLocalBackgroundChange(lesson, card)
    else if (toolName === TOOL_NAME.IMPORT_LBA) await this.report(toolName, card)
    else if (toolName === TOOL_NAME.CARD_ACTIONS) {
      // The panel's clicks on the card choose components for the action, and mustn't move the one that is selected.
      this.session.presence.clearComponents()
      await this.report(toolName, card, component as Component)
    } else if (FREE_TOOLS.includes(toolName)) await this.report(toolName!, cardId ?? card)
    else throw `not sure how to activate tool panel: ${toolName}`
  }

  async deactivate({ toolName }: EditData = {}): Promise<void> {
    if (toolName === TOOL_NAME.PROPERTIES && !this.session.params.lesson) throw lang.lesson.error.properties.mustSave
    this.releaseAll()
    await this.report(null)
  }

  holds(toolName: string): boolean {
    return this.myHolds.some(({ type }) => PANELS[type].tool === toolName)
  }

  /** Answers whether this page held anything. */
  releaseAll(): boolean {
    const holds = this.myHolds
    this.turn += 1
    this.waiting?.wake(false)
    for (const hold of holds) void this.session.presence.announce(toHoldMessage(hold, false))
    return holds.length > 0
  }

  /** The notes go with the teacher from card to card. */
  followCard(id: string): void {
    const hold = this.waiting?.hold ?? this.myHolds.find(({ type }) => type === 'cardNoteSelect')
    if (!hold || hold.id === id) return
    this.releaseAll()
    this.open({ type: 'cardNoteSelect', id }).catch((error) => ErrorLog.error('ToolPanels -> followCard', error))
  }

  followPresence(): void {
    const { waiting, session } = this
    if (waiting && !Helper.getHolder(session.presence.state, waiting.hold)) waiting.wake(true)
  }

  /** After a loss of the connection. The panel stays open with what was typed, even if another has taken it. */
  async takeAgain(hold: Hold): Promise<void> {
    const refusal = await this.take(hold)
    if (refusal) this.session.tellRefusal(refusal)
  }

  private get myHolds(): Hold[] {
    const { state, me } = this.session.presence
    return Helper.getHolds(state, me)
  }

  private async open(hold: Hold): Promise<void> {
    const { turn } = this
    for (let refusal = await this.take(hold); refusal && turn === this.turn; refusal = await this.take(hold)) {
      if (refusal !== PANELS.cardNoteSelect.refusal) throw MessageKeys.updateKeyToString(refusal)
      if (!(await this.waitFor(hold))) return
    }
    if (turn === this.turn) await this.report(PANELS[hold.type].tool, findCardById(this.session.lesson, hold.id))
  }

  /** Resolves with the key of the refusal, or with nothing once the panel is this page's. */
  private async take(hold: Hold): Promise<string | undefined> {
    const { presence } = this.session
    const message = toHoldMessage(hold, true)
    const known = Helper.findRefusal(presence.state, message, presence.me)
    if (known) return known
    const refusal = await presence.announce(message)
    if (refusal) void presence.announce(toHoldMessage(hold, false), false)
    return refusal
  }

  /** Resolves with true when the holder has let go, and with false when the teacher wants something else by then. */
  private async waitFor(hold: Hold): Promise<boolean> {
    const { promise, resolve } = withResolvers<boolean>()
    const hideNotice = showNotice({ text: lang.lesson.error.cardNotes.otherUser })
    this.waiting = {
      hold,
      wake: (isFree) => {
        this.waiting = undefined
        hideNotice()
        resolve(isFree)
      },
    }
    this.session.params.onActiveToolChanged?.(null)
    this.followPresence()
    return promise
  }

  private report(toolName: string | null, card?: Card | string, component?: Component): unknown {
    const { params } = this.session
    if (!params.onActiveToolChanged) return Promise.reject('not implemented')
    if (component) return params.onActiveToolChanged(toolName, card, component)
    return card ? params.onActiveToolChanged(toolName, card) : params.onActiveToolChanged(toolName)
  }
}

function findPanel(toolName: string | undefined): Hold['type'] | undefined {
  return (Object.keys(PANELS) as Hold['type'][]).find((type) => PANELS[type].tool === toolName)
}
