import { fullNameKey } from '#foundation/users/samePerson.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { type Collaborator, type CollabState, CollabStateHelper } from './CollabStateHelper.ts'

/** Who is where, in the forms that stage, carousel and tool bars read. */
export interface PresenceViews {
  users: Collaborator[]
  /** By card id. */
  cardSelections: Record<string, (Collaborator & { cardId: string })[]>
  /** By card id and component id. */
  otherComponentSelections: Record<string, Record<string, Collaborator>>
  /** By card id: the session ids of those who hold the panels. */
  toolSelections: Record<string, { notes?: string; background?: string }>
}

const known = new WeakMap<CollabState, PresenceViews>()

/** The same state gives the same records, so that an edit draws nothing of this anew. */
export function readPresence(state: CollabState, me: string): PresenceViews {
  const views = known.get(state) ?? createViews(state, me)
  known.set(state, views)
  return views
}

function createViews(state: CollabState, me: string): PresenceViews {
  const users = tellApart(Object.values(state.users))
  const userOf = (id: string) =>
    users.find(({ collaborationSessionId }) => collaborationSessionId === id) ?? { collaborationSessionId: id }
  const views: PresenceViews = {
    users,
    cardSelections: {},
    otherComponentSelections: {},
    toolSelections: {},
  }
  for (const [cardId, { users, notesSelectedBy: notes, backgroundSelectedBy: background }] of Object.entries(
    state.cards,
  )) {
    views.cardSelections[cardId] = users.map((user) => ({ ...userOf(user), cardId }))
    if (notes || background) views.toolSelections[cardId] = { notes, background }
  }
  const selections = new Map<string, [id: string, user: Collaborator][]>()
  for (const { id, cardId, selectedBy } of Object.values(state.components)) {
    if (!cardId || CollabStateHelper.isSameUser(state, me, selectedBy)) continue
    const onCard = selections.get(cardId) ?? []
    onCard.push([id, userOf(selectedBy)])
    selections.set(cardId, onCard)
  }
  for (const [cardId, onCard] of selections) views.otherComponentSelections[cardId] = Object.fromEntries(onCard)
  return views
}

/** Of those who share a name, each has the user name too. Students learn none. */
function tellApart(users: Collaborator[]): Collaborator[] {
  if (UserContext.isStudent()) return users
  const named = users.map((user) => ({ user, key: fullNameKey(user) }))
  return named.map(({ user, key }) => {
    const isShared = named.some((other) => other.key === key && other.user.globalId !== user.globalId)
    return isShared ? { ...user, namesakeLogin: user.userName } : user
  })
}
