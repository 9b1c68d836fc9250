import { observer } from 'mobx-react-lite'
import '../drive.css'
import clsx from 'clsx'
import { memo } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { plain } from '../plain.ts'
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
  return memo(({ card, width }: { card: NewCard; width: number }) => (
    <CardMiniature model={openCard(plain(card))} width={width} height={width * 0.75} />
  ))
}

/** An item in small: its picture, its cover card, or the icon of its kind. */
export const ResourceThumb = observer(function ResourceThumb({ item, width = 72 }: ResourceThumbProps) {
  const { formattedThumbnail: picture, objectType, coverCard } = item
  const isColor = objectType === 'COLOR'
  const showsCard = !picture && !!coverCard
  return (
    <span
      className={clsx(
        'ov-resource-thumb resource-icon-container',
        picture || showsCard ? 'ov-thumb' : ['object-icon', colorOf(objectType)],
      )}
      style={picture ? { [isColor ? 'backgroundColor' : 'backgroundImage']: picture } : undefined}
      inert
    >
      {showsCard && <Bundle load={loadMiniature} props={{ card: coverCard, width }} />}
      {!picture && !showsCard && <span className={iconOf(objectType)} />}
    </span>
  )
})
