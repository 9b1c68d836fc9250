import type { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { isSegmentCard } from '../model/cardKinds.ts'
import { findCardById, findCardIndex, findCardOfComponent } from '../model/findCardById.ts'
import type { Card } from '../model/Lesson.ts'
import {
  isPresenceType,
  LESSON_MESSAGE_TYPE,
  type PresenceData,
  type PresenceMessage,
} from '../model/messages/LessonMessage.ts'
import { type CollabState, CollabStateHelper as Helper } from './CollabStateHelper.ts'
import { ComponentEventFactory, type ComponentSelection } from './ComponentEventFactory.ts'
import type { LessonSession } from './LessonSession.ts'

export interface CardSelection {
  cardId?: string
  /** The card is the one being presented. */
  sync?: boolean
  userToken?: string
  /** Unless it says otherwise, one card takes the place of another, and is added to several. */
  replaceSelection?: boolean
  /** The user has chosen it on another device. */
  isFollowing?: boolean
  /** Nobody has: the page has come to it by itself, as when its card has gone. No board goes there after a builder. */
  isUnchosen?: boolean
}

/** In the desktop shell nobody need be signed in. */
export const ownSessionId = (): string => UserContext.collaborationSessionId() ?? 'local'

/** Which cards and components this page is on, and what it has heard of the others'. */
export class Presence {
  state: CollabState = Helper.create()
  /** The current card was chosen on another device of the user's. */
  isFollowing = false
  private readonly session: LessonSession
  /** Where the current card last stood, for when it has gone. */
  private place = 1
  /** Under which id the server knew this page last. Whoever signs in again over the page comes back under another. */
  private welcomedAs: string | undefined
  /** Own choices of a card that the server hasn't passed on yet. */
  private choosing = 0
  /** The class has ended for this remote control, which goes on showing what the board shows. */
  private isAside = false

  constructor(session: LessonSession) {
    this.session = session
  }

  get me(): string {
    return ownSessionId()
  }

  get myCardIds(): string[] {
    return Helper.getUserCards(this.state, this.me)
  }

  get myComponentIds(): string[] {
    return Helper.getUserComponents(this.state, this.me)
  }

  /** Takes effect here at once. Resolves with the key of the server's refusal, or with nothing. Who has left is nowhere. */
  announce(message: PresenceMessage, shouldTransmit = true): Promise<string | undefined> {
    this.apply(message, this.me)
    return shouldTransmit && this.session.isActive() ? this.session.link.announce(message) : Promise.resolve(undefined)
  }

  selectCard(
    { cardId: id, sync, userToken, replaceSelection, isUnchosen, ...selection }: CardSelection,
    shouldTransmit = true,
  ): void {
    const { lesson, lessonEditingState, panels, params, shell } = this.session
    const isFollowing = selection.isFollowing ?? (isUnchosen && !params.isPresenter)
    if (!id || !findCardById(lesson, id)) return
    if (lessonEditingState.currentCard?.id !== id) this.clearComponents()
    panels.followCard(id)
    const data = {
      id,
      sync: sync ?? params.isPresenter,
      userToken,
      replaceSelection: replaceSelection ?? this.myCardIds.length <= 1,
      isFollowing,
    }
    const told = this.announce({ type: 'cardSelect', data }, shouldTransmit && !(isFollowing && this.isAside))
    if (!isFollowing) {
      this.choosing += 1
      void told.finally(() => (this.choosing -= 1))
    }
    lessonEditingState.currentCardId = id
    this.isFollowing = Boolean(isFollowing)
    Promise.resolve(shell?.onCardSelect(lesson)).catch((error) => ErrorLog.error('Presence -> onCardSelect', error))
  }

  unselectCard(id: string): void {
    const { lessonEditingState } = this.session
    void this.announce({ type: 'cardSelect', data: { id, selected: false } })
    const other = this.myCardIds.at(-1)
    if (other && lessonEditingState.currentCard?.id === id) lessonEditingState.currentCardId = other
  }

  /** No board begins the next class where a remote control was left. */
  stepAside(isAside: boolean): void {
    this.isAside = isAside
    if (isAside) for (const id of this.myCardIds) this.unselectCard(id)
  }

  /** Adds to the selection, or takes out of it. */
  selectComponents(selection: ComponentSelection): void {
    const { lesson } = this.session
    const { selected, src, cardId = findCardOfComponent(lesson, selection.components[0])?.id } = selection
    const components = selected ? [...new Set([...this.myComponentIds, ...selection.components])] : selection.components
    if (src === 'rollback') this.session.leaveNotes([ComponentEventFactory.componentSelect(lesson, selection)])
    void this.announce({ type: 'componentSelect', data: { cardId, components, selected } })
  }

  clearComponents(): void {
    const components = this.myComponentIds
    if (components.length > 0) this.selectComponents({ components, selected: false })
  }

  /** Frees all that others may want. */
  letGo(): void {
    this.session.panels.releaseAll()
    this.clearComponents()
  }

  /** After each change: a page whose card has gone moves to a neighbour, and what has gone is selected no more. */
  followLesson(): void {
    const { lesson, lessonEditingState: editing, panels } = this.session
    editing.currentLesson = lesson
    const gone = this.myCardIds.filter((id) => !findCardById(lesson, id))
    const neighbour =
      gone.length > 0 &&
      (findCardById(
        lesson,
        this.myCardIds.find((id) => !gone.includes(id)),
      ) ??
        this.findNeighbour())
    if (neighbour && !editing.currentCard)
      this.selectCard({ cardId: neighbour.id, replaceSelection: this.myCardIds.length === 1, isUnchosen: true })
    for (const id of gone) this.state = Helper.deleteCard(id, this.state)
    if (!editing.currentCard) editing.currentCardId = lesson.cards[1]
    if (editing.currentCard) this.place = findCardIndex(lesson, editing.currentCard.id)

    const components = this.myComponentIds.filter((id) => !findCardOfComponent(lesson, id))
    if (components.length > 0) this.selectComponents({ components, selected: false })
    panels.followPresence()
  }

  receive(message: CollabMessage): void {
    const { type } = message
    const { data } = message.getBody()
    const sender = message.getSessionId()
    if (!sender) return
    if (type === LESSON_MESSAGE_TYPE.LESSON_JOIN) this.set(Helper.join(this.state, data as CollabState['users']))
    // Another tab of this session is somewhere else, and this one stays where it is.
    if (sender !== this.me) {
      if (type === LESSON_MESSAGE_TYPE.LESSON_LEAVE) this.set(Helper.leave(this.state, sender))
      else if (isPresenceType(type)) this.apply({ type, data } as PresenceMessage, sender)
    }
    const { isPresenter, isLocalApp } = this.session.params
    if (type !== 'cardSelect' || !isPresenter || isLocalApp || !message.isFromThisUserOnOtherClient()) return
    const { id, sync, selected, isFollowing } = data as PresenceData['cardSelect']
    // Of two devices that choose at once the later one leads, and that is this one if its choice is still to come.
    if (selected === false || isFollowing || this.choosing > 0) return
    // Told, so that a device that comes back finds this one.
    this.selectCard({ cardId: id, sync, replaceSelection: true, isFollowing: true })
  }

  /** The server knows the others; where this page is, it has to be told. */
  welcome(theirs: CollabState): void {
    const { me, state, welcomedAs } = this
    const known = this.myCardIds.length > 0 ? me : (welcomedAs ?? me)
    const [cardIds, componentIds] = [Helper.getUserCards(state, known), Helper.getUserComponents(state, known)]
    const holds = Helper.getHolds(state, known)
    this.set(Helper.join(Helper.leave(theirs, me), theirs.users))
    const { isPresenter, isRemote } = this.session.params
    const yields = isPresenter && (isRemote || !welcomedAs)
    const presentedId = yields ? Helper.findPresentedCard(theirs, UserContext.userId(), isRemote) : undefined
    const presented = findCardById(this.session.lesson, presentedId)
    this.welcomedAs = me
    if (presented) {
      this.selectCard({ cardId: presented.id, replaceSelection: true, isFollowing: true })
      return
    }
    cardIds.forEach((id, index) => {
      const sync = id === state.syncCardId
      const data = { id, sync, replaceSelection: index === 0, isFollowing: !isPresenter }
      void this.announce({ type: 'cardSelect', data }, !this.isAside)
    })
    if (componentIds.length > 0) this.selectComponents({ components: componentIds, selected: true })
    for (const hold of holds) void this.session.panels.takeAgain(hold)
  }

  forget(): void {
    this.set({ ...Helper.create(), users: this.state.users })
  }

  private apply(message: PresenceMessage, sender: string): void {
    this.set(Helper.apply(this.state, message, sender))
  }

  private set(state: CollabState): void {
    this.state = state
    this.session.lessonEditingState.currentComponentIds = this.myComponentIds
    this.session._notifyChange()
  }

  /** The card that has taken the place, else the nearest one before it; a segment only if there is nothing else. */
  private findNeighbour(): Card | undefined {
    const { cards } = this.session.lesson
    const nearest = [...cards.slice(this.place, this.place + 1), ...cards.slice(0, this.place).reverse(), ...cards]
    return nearest.find((card) => !isSegmentCard(card)) ?? cards[0]
  }
}
