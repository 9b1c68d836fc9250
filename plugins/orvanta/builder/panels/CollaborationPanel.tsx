/*
 * Lists everyone who has the lesson open and joins each of them to a card through the session id
 * found in the card selections. The card gives the row its label and the target of a press. A user
 * whose card can't be found is still listed, but the button is disabled and has no card name.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { findCardById, findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { numberRows } from '../carousel/cardOrder.ts'
import { nameOfCard } from '../carousel/cardViews.tsx'
import type { BuilderState } from '../page/BuilderStore.ts'
import { Panel } from './Panel.tsx'

interface CollaborationPanelProps
  extends Pick<BuilderState, 'lesson' | 'users' | 'userCardSelections' | 'userSessionId'> {
  onCardSelect: (card: Card) => unknown
  onCancel: () => unknown
}

/** Who has the lesson open, and on which card. A press goes there. */
export function CollaborationPanel({
  lesson,
  users,
  userCardSelections,
  userSessionId,
  onCardSelect,
  onCancel,
}: CollaborationPanelProps) {
  const texts = lang.lesson.builder.collaboration
  // The selections come as lists under keys; flattened, they can be searched by session. The first
  // place with a matching session decides the card.
  const places = Object.values(userCardSelections).flat()
  // Worked out once for all users. The result is read by a card's index in the lesson, so it has
  // to keep the order and length of lesson.cards.
  const rows = numberRows(lesson.cards)
  return (
    <Panel title={lang.collab.userHeader} onCancel={onCancel}>
      <ul>
        {users.map((user) => {
          // Rows are matched and keyed by session, not by name, so two users with the same name
          // stay apart. The same id also tells which row is one's own.
          const { collaborationSessionId: id } = user
          const card = findCardById(
            lesson,
            places.find(({ collaborationSessionId }) => collaborationSessionId === id)?.cardId,
          )
          const name = formatUserFullname(user)
          return (
            <li key={id}>
              <button type="button" className="list-item" disabled={!card} onClick={() => card && onCardSelect(card)}>
                <InitialsAvatar user={user} />
                <span className="ov-grow ov-cut">{id === userSessionId ? stringFormat(texts.you, name) : name}</span>
                {card && (
                  <span className="ov-muted ov-small">
                    {nameOfCard(card, rows[findCardIndex(lesson, card.id)]!.number)}
                  </span>
                )}
              </button>
            </li>
          )
        })}
      </ul>
      {users.length < 2 && <p className="ov-muted ov-small">{texts.alone}</p>}
    </Panel>
  )
}
