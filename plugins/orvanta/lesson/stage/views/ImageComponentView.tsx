import { type CSSProperties, useEffect, useState } from 'react'
import { downloadPath, WEB_PICTURE } from '#drive/services/fileAddresses.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import { placingOf } from '../../model/newPicture.ts'
import { readPixels } from '../../model/readPixels.ts'
import { CardComponentWrapper, isUnsized } from '../card/CardComponentWrapper.tsx'
import { scaleToFit } from '../card/placeCard.ts'
import type { ViewProps } from '../card/ViewProps.ts'
import { findRoom } from '../geometry/findFreePlace.ts'
import type { Box } from '../geometry/Point.ts'
import { mediaAddress } from './addresses.ts'
import { awaitPicture } from './awaitPicture.ts'

/** The address of a picture whose file is still on its way to the school. */
export const UPLOADING = 'temp'

/** What this page shows of such pictures meanwhile, by component id. */
export const picturePreviews = new Map<string, string>()

const MISSING_SIZE: Size = { width: 240, height: 180 }

export function ImageComponentView(view: ViewProps) {
  const { model, urlPrefix } = view
  const { url, title, crop } = model.blob
  const [natural, setNatural] = useState<Size>()
  const [failed, setFailed] = useState<string>()
  useEffect(
    () => (failed?.includes(downloadPath(WEB_PICTURE)) ? awaitPicture(failed, () => setFailed(undefined)) : undefined),
    [failed],
  )
  const address = url === UPLOADING ? picturePreviews.get(model.id) : mediaAddress(url, urlPrefix)
  if (address === undefined) return null

  if (!address || failed === address) {
    return (
      <CardComponentWrapper view={view} style={isUnsized(model, false) ? MISSING_SIZE : undefined}>
        <MissingContent />
      </CardComponentWrapper>
    )
  }
  return (
    <CardComponentWrapper
      view={view}
      measured={natural && placePicture(model, natural, view, view.cardModel)}
      style={!natural && isUnsized(model, false) ? { visibility: 'hidden' } : undefined}
    >
      <div className="ov-picture">
        <img
          src={address}
          // Else the page would wait for each picture.
          decoding="async"
          draggable={false}
          alt={title ?? ''}
          style={cropStyles(crop as Box | undefined)}
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
            setNatural(naturalWidth > 0 ? { width: naturalWidth, height: naturalHeight } : MISSING_SIZE)
          }
          onError={() => setFailed(address)}
        />
      </div>
    </CardComponentWrapper>
  )
}

/**
 * The styles that a picture gets once its own size is known; nothing for one that has a size and a place. One that seeks
 * room is given what lies on its card already.
 */
export function placePicture(
  picture: Component,
  natural: Size,
  card: Size,
  neighbours?: Card,
): ComponentStyles | undefined {
  const { styles } = picture
  const scale = Math.min(1, scaleToFit(natural, card))
  const fitted = isUnsized(picture, false) && { width: natural.width * scale, height: natural.height * scale }
  const { width, height } = fitted || { width: readPixels(styles.width), height: readPixels(styles.height) }
  const flags = placingOf(picture)
  const others = neighbours?.components.filter(({ id }) => id !== picture.id)
  const found: ComponentStyles = {
    ...fitted,
    ...(Boolean(flags.centerHorizontally) && { left: (card.width - width) / 2 }),
    ...(Boolean(flags.centerVertically) && { top: (card.height - height) / 2 }),
    ...(fitted && neighbours && others && findRoom({ ...neighbours, components: others }, fitted)),
  }
  if (Object.keys(found).length === 0) return undefined
  // The flags go, so that the picture stays where it is moved to.
  const spent = ['centerHorizontally', 'centerVertically', 'renderingFlags'].filter((flag) => flag in styles)
  return { ...found, ...Object.fromEntries(spent.map((flag) => [flag, undefined])) }
}

/** The crop is given in fractions of the whole picture, and fills the box. */
function cropStyles(crop?: Box): CSSProperties | undefined {
  if (!crop || !(crop.width > 0 && crop.height > 0)) return undefined
  const share = (part: number, whole: number) => `${(100 * (part || 0)) / whole}%`
  const { left, top, width, height } = crop
  return { left: share(-left, width), top: share(-top, height), width: share(1, width), height: share(1, height) }
}
