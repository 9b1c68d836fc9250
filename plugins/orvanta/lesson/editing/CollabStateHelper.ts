import { TOOL_NAME } from '../commands/LESSON_EVENT_TABLES.ts'
import type { Card } from '../model/Lesson.ts'
import type { PresenceMessage } from '../model/messages/LessonMessage.ts'

/** What co-editors know of each other. */
export interface Collaborator {
  collaborationSessionId: string
  id?: string
  firstName?: string
  lastName?: string
  fullName?: string
  displayName?: string
  userName?: string
  namesakeLogin?: string
  globalId?: string
  [field: string]: unknown
}

/** Who is where in one lesson, by co-editing session id. Pages and the server keep it by the same rules. */
export interface CollabState {
  users: Record<string, Collaborator>
  /** Only cards that somebody is on or holds a panel of have an entry. */
  cards: Record<string, CardPresence>
  components: Record<string, { id: string; cardId?: string; selectedBy: string }>
  themeSelectedBy?: string
  propertiesSelectedBy?: string
  cardSetupSelectedBy?: string
  syncCardId?: string
}

interface CardPresence {
  users: string[]
  notesSelectedBy?: string
  backgroundSelectedBy?: string
}

/** The panels that only one session may have open, by the type of the message that takes and releases them. */
export const PANELS = {
  cardNoteSelect: { tool: TOOL_NAME.CARD_NOTES, field: 'notesSelectedBy', refusal: 'lesson.error.cardNotes.otherUser' },
  cardBackgroundSelect: {
    tool: TOOL_NAME.CHANGE_BACKGROUND,
    field: 'backgroundSelectedBy',
    refusal: 'lesson.error.cardBackground.otherUser',
  },
  lessonThemeSelect: { tool: TOOL_NAME.THEME, field: 'themeSelectedBy', refusal: 'lesson.error.theme.otherUser' },
  lessonMetaSelect: {
    tool: TOOL_NAME.PROPERTIES,
    field: 'propertiesSelectedBy',
    refusal: 'lesson.error.properties.otherUser',
  },
  lessonCardSetupSelect: {
    tool: TOOL_NAME.CARD_SETUP,
    field: 'cardSetupSelectedBy',
    refusal: 'lesson.error.cardSetup.otherUser',
  },
} as const

/** One panel of the lesson, or of the card with this id. */
export interface Hold {
  type: keyof typeof PANELS
  id?: string
}

/** Each operation gives a new state, and leaves the given one as it was. */
export const CollabStateHelper = {
  create: (): CollabState => ({ users: {}, cards: {}, components: {} }),
  apply,
  findRefusal,
  join,
  leave,
  getHolder,
  getHolds,
  getUserCards,
  getUserComponents,
  findPresentedCard,
  isCardInUse,
  isSameUser,
  updateCardSelectionState,
  selectComponents,
  unselectComponents,
  deleteCard,
  getUserCardSelectionCount: (state: CollabState, sessionId: string) => getUserCards(state, sessionId).length,

  getUserToolSelection(state: CollabState, sessionId: string): string | undefined {
    const [hold] = getHolds(state, sessionId)
    return hold && PANELS[hold.type].tool
  },
}

export function toHoldMessage({ type, id }: Hold, selected: boolean): PresenceMessage {
  return { type, data: { id, selected } } as PresenceMessage
}

function apply(state: CollabState, { type, data }: PresenceMessage, sessionId: string): CollabState {
  if (type === 'componentSelect') {
    return data.selected
      ? selectComponents(state, data.components, sessionId, data.cardId)
      : unselectComponents(state, data.components, sessionId)
  }
  if (type === 'cardSelect') {
    if (data.selected === false) return leaveCard(state, data.id, sessionId)
    const replace = data.replaceSelection ?? getUserCards(state, sessionId).length <= 1
    return {
      ...updateCardSelectionState(state, data.id, sessionId, replace),
      syncCardId: data.sync ? data.id : undefined,
    }
  }
  const hold = { type, id: 'id' in data ? data.id : undefined }
  if (!data.selected && getHolder(state, hold) !== sessionId) return state
  return setHolder(state, hold, data.selected ? sessionId : undefined)
}

/** The key of the text for whoever asks for a panel that another holds. */
function findRefusal(state: CollabState, { type, data }: PresenceMessage, sessionId: string): string | undefined {
  if (type === 'cardSelect' || type === 'componentSelect' || !data.selected) return undefined
  const holder = getHolder(state, { type, id: 'id' in data ? data.id : undefined })
  return holder && !isSameUser(state, sessionId, holder) ? PANELS[type].refusal : undefined
}

function join(state: CollabState, users: CollabState['users']): CollabState {
  return { ...state, users: { ...state.users, ...users } }
}

/** Frees all that the session was on, held and had selected. */
function leave(state: CollabState, sessionId: string): CollabState {
  const { [sessionId]: _, ...users } = state.users
  const others = Object.entries(state.components).filter(([, { selectedBy }]) => selectedBy !== sessionId)
  let next: CollabState = { ...state, users, components: Object.fromEntries(others) }
  for (const hold of getHolds(state, sessionId)) next = setHolder(next, hold, undefined)
  for (const cardId of getUserCards(state, sessionId)) next = leaveCard(next, cardId, sessionId)
  return next
}

function getHolder(state: CollabState, { type, id = '' }: Hold): string | undefined {
  return Reflect.get((isOfCard(type) ? state.cards[id] : state) ?? {}, PANELS[type].field)
}

function getHolds(state: CollabState, sessionId: string): Hold[] {
  const types = Object.keys(PANELS) as Hold['type'][]
  return types
    .flatMap((type): Hold[] => (isOfCard(type) ? Object.keys(state.cards).map((id) => ({ type, id })) : [{ type }]))
    .filter((hold) => getHolder(state, hold) === sessionId)
}

function getUserCards(state: CollabState, sessionId: string): string[] {
  return Object.entries(state.cards).flatMap(([id, { users }]) => (users.includes(sessionId) ? [id] : []))
}

function getUserComponents(state: CollabState, sessionId: string): string[] {
  return Object.values(state.components).flatMap(({ id, selectedBy }) => (selectedBy === sessionId ? [id] : []))
}

/**
 * The card that a user presents on another device. Colleagues may present the same lesson to their own classes, and then
 * only the latest choice of them all is known as such.
 */
function findPresentedCard(
  { cards, users, syncCardId }: CollabState,
  userId = '',
  isRemote = false,
): string | undefined {
  const isOn = ([, card]: [string, CardPresence]) => card.users.some((id) => (users[id]?.globalId ?? '') === userId)
  const own = Object.entries(cards)
    .filter(isOn)
    .map(([id]) => id)
  return own.find((id) => id === syncCardId) ?? (isRemote ? own[0] : undefined)
}

/** Somebody else is on the card, or on the student card that would go with it. */
function isCardInUse(state: CollabState, card: Card, sessionId: string | undefined): boolean {
  return [card, ...(card.tracks ?? [])].some(({ id }) => state.cards[id]?.users.some((user) => user !== sessionId))
}

/** Whether both sessions are one user's, who may have left the lesson open on another device. */
function isSameUser({ users }: CollabState, sessionId: string, other: string): boolean {
  const userId = users[sessionId]?.globalId
  return sessionId === other || (userId !== undefined && userId === users[other]?.globalId)
}

function updateCardSelectionState(
  state: CollabState,
  cardId: string,
  sessionId: string,
  replace: boolean,
): CollabState {
  let next = state
  for (const id of replace ? getUserCards(state, sessionId) : [cardId]) next = leaveCard(next, id, sessionId)
  return changeEntry(next, cardId, { users: [...(next.cards[cardId]?.users ?? []), sessionId] })
}

function selectComponents(
  state: CollabState,
  ids: readonly string[],
  selectedBy: string,
  cardId?: string,
): CollabState {
  const selected = ids.map((id) => [`${selectedBy} ${id}`, { id, cardId, selectedBy }])
  return { ...state, components: { ...state.components, ...Object.fromEntries(selected) } }
}

/** What others have selected stays theirs. */
function unselectComponents(state: CollabState, ids: readonly string[], sessionId: string): CollabState {
  const unselected = new Set(ids)
  const kept = Object.entries(state.components).filter(
    ([, one]) => one.selectedBy !== sessionId || !unselected.has(one.id),
  )
  return { ...state, components: Object.fromEntries(kept) }
}

function deleteCard(cardId: string, state: CollabState): CollabState {
  const { [cardId]: _, ...cards } = state.cards
  return { ...state, cards }
}

function leaveCard(state: CollabState, cardId: string, sessionId: string): CollabState {
  return changeEntry(state, cardId, { users: state.cards[cardId]?.users.filter((user) => user !== sessionId) ?? [] })
}

function setHolder(state: CollabState, { type, id = '' }: Hold, holder: string | undefined): CollabState {
  const change = { [PANELS[type].field]: holder }
  return isOfCard(type) ? changeEntry(state, id, change) : { ...state, ...change }
}

function changeEntry(state: CollabState, cardId: string, change: Partial<CardPresence>): CollabState {
  const entry = { users: [], ...state.cards[cardId], ...change }
  const isEmpty = entry.users.length === 0 && !entry.notesSelectedBy && !entry.backgroundSelectedBy
  return isEmpty ? deleteCard(cardId, state) : { ...state, cards: { ...state.cards, [cardId]: entry } }
}

function isOfCard(type: Hold['type']): boolean {
  return type === 'cardNoteSelect' || type === 'cardBackgroundSelect'
}
