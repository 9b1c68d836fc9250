/*
 * Builds the two messages that bring a card to learners, the bare notice and the card itself,
 * which first passes through `toSharedCard`.
 */
import { MessageFactory } from '#foundation/collab/MessageFactory.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'
import { toSharedCard } from './toSharedCard.ts'

const { HEAVY, SHOW_CARD } = SESSION_MESSAGE_TYPES

class CardShareMessages extends MessageFactory {
  readonly TYPES = { HEAVY, SHOW_CARD }

  /** Announces that a whole card follows. */
  heavy() {
    return this.createMessage(HEAVY)
  }

  /**
   * Without a card the message still goes out, since `toSharedCard` turns undefined into an empty
   * object.
   */
  showCard(card?: NewCard) {
    return this.createMessage(SHOW_CARD, toSharedCard(card), true)
  }
}

export const CardShareMessageFactory = new CardShareMessages()
