/*
 * Draws the small picture of an item, choosing the first that exists: its own picture, its cover
 * card, the sign of its game, or the icon of its kind. The card and game parts are imported on
 * demand through Bundle, so a list without them doesn't load that code. The whole thumb is inert,
 * so nothing in it takes focus or clicks.
 */
import { observer } from 'mobx-react-lite'
import '../drive.css'
import clsx from 'clsx'
import { memo } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { plain } from '../plain.ts'
import { isBuiltInFolder } from '../services/browse.ts'
import { colorOf, iconOf } from './itemLabels.ts'
import type { ListedItem } from './prepareItem.ts'

interface ResourceThumbProps {
  item: Partial<ListedItem>
  /** In pixels, for a cover card. The height is three quarters of it. */
  width?: number
}

async function loadMiniature() {
  const [{ CardMiniature }, { openCard }] = await Promise.all([
    import('#lesson/stage/card/CardMiniature.tsx'),
    import('#lesson/model/storedForm.ts'),
  ])
  // The memo spares drawing the card again while card and width stay the same. At the usual width
  // of 72 the height is 54.
  return memo(({ card, width }: { card: NewCard; width: number }) => (
    <CardMiniature model={openCard(plain(card))} width={width} height={width * 0.75} />
  ))
}

async function loadGameSign() {
  const { getGameIconUrl } = await import('#activities/document/gameTypes.ts')
  // The sign is a mask, not an image: its shape cuts out whatever background the span has, so the
  // colour comes from the styles.
  return ({ type }: { type: string }) => {
    const sign = cssUrl(getGameIconUrl(type))
    return <span className="ov-game-sign" style={{ WebkitMaskImage: sign, maskImage: sign }} />
  }
}

/** An item in small: its picture, its cover card, or the icon of its kind or game. */
export const ResourceThumb = observer(function ResourceThumb({ item, width = 72 }: ResourceThumbProps) {
  const { formattedThumbnail: picture, objectType, coverCard, activityType } = item
  const isColor = objectType === 'COLOR'
  const showsCard = !picture && !!coverCard
  const isBuiltIn = isBuiltInFolder(item.id)
  // A built-in folder is known by its id, which then also picks icon and colour; other items go by
  // their type.
  const kind = isBuiltIn ? item.id : objectType
  return (
    <span
      className={clsx(
        'ov-resource-thumb resource-icon-container',
        picture || showsCard ? 'ov-thumb' : ['object-icon', colorOf(kind)],
        isBuiltIn && 'mod-built-in',
      )}
      style={picture ? { [isColor ? 'backgroundColor' : 'backgroundImage']: picture } : undefined}
      inert
    >
      {showsCard && <Bundle load={loadMiniature} props={{ card: coverCard, width }} />}
      {!picture &&
        !showsCard &&
        (objectType === 'LEARNINGACTIVITY' && activityType ? (
          <Bundle load={loadGameSign} props={{ type: activityType }} optional />
        ) : (
          <span className={iconOf(kind)} />
        ))}
    </span>
  )
})
