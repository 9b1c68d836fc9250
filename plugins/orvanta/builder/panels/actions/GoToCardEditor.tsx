/*
 * Shows the settings of an action that leads to another card: a select for the kind of navigation
 * and, only when that is a card of its own, the target's picture with either a hint or the button
 * that starts picking. It keeps no state itself: it reads the editor, hands each change back to
 * it, and as an observer draws again when an observable value it has read changes.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { CARD_NAVIGATION } from '#lesson/model/actions/runtime.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { CardMiniature } from '#lesson/stage/card/CardMiniature.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { SelectField } from '../Panel.tsx'
import type { ActionEditor } from './ActionEditor.ts'

/** Where a press leads. A card of its own is picked in the carousel. */
export const GoToCardEditor = observer(function GoToCardEditor({ editor }: { editor: ActionEditor }) {
  const texts = lang.lesson.builder.cardActions
  const { targetCard, isPickingCard } = editor
  // An action without a stored navigation is shown as NEXT; showing it doesn't write it to the
  // action.
  const nav = editor.action.goToCard?.nav ?? CARD_NAVIGATION.NEXT
  return (
    <>
      <SelectField<string>
        label={texts.goTo}
        value={nav}
        texts={texts.navigationTypes}
        onChange={editor.setNavigation}
      />
      {nav === CARD_NAVIGATION.CARD && (
        <>
          {targetCard && (
            <div className="ov-card-actions__target">
              <CardMiniature model={targetCard} {...fitCard(targetCard)} />
            </div>
          )}
          {isPickingCard ? (
            <p className="alert p-icon-info-circle" role="status">
              {texts.pickCardHint}
            </p>
          ) : (
            <Button text={texts.pickCard} action={editor.startPickingCard} />
          )}
        </>
      )}
    </>
  )
})

function fitCard(card: NewCard) {
  const { width, height } = getCardSize(card)
  // Only the proportions of the card count here: one of 800 by 400 passes 2, to be fitted into the
  // square of 300.
  return getCardDisplaySize({ width: 300, height: 300 }, width / height)
}
