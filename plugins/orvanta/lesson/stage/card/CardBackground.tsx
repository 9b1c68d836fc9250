/*
 * Draws the surface behind a card's components from the card's own styles and turns presses on it
 * into edits. A press first clears the selection; with the fill tool on, it also sends the tool's
 * colour through `sendEdit` and leaves the model itself unchanged. A document event can start the
 * same fill without a press.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent } from 'react'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { type EditHandler, sendEdit } from '../../commands/sendEdit.ts'
import type { Card } from '../../model/Lesson.ts'
import { backgroundAddress } from '../views/addresses.ts'

export interface CardBackgroundProps {
  model: Card
  width?: number | string
  height?: number | string
  fillEnable?: boolean
  urlPrefix?: string
  onCardEvent?: EditHandler
  onSelectionDidClear?: () => unknown
}

const SYNC_COLOR = 'CardBackground-syncColor'

/** A card's colour and picture. It also takes the fill tool's presses on the empty card. */
export const CardBackground = observer(function CardBackground(props: CardBackgroundProps) {
  const { model, width = '100%', height = '100%', fillEnable = false, urlPrefix } = props
  const { backgroundColor, backgroundSize } = model.styles ?? {}
  const picture = backgroundAddress(model, urlPrefix)
  const isLocal = /^(data:|file:\/\/)/.test(picture)

  function handlePress(): void {
    props.onSelectionDidClear?.()
    if (!fillEnable) return
    const { fillColor } = LessonToolStore
    // A transparent fill becomes white, and the empty `backgroundImage` takes away the picture,
    // which would otherwise cover the new colour.
    const styles = { backgroundColor: fillColor === 'transparent' ? '#fff' : fillColor, backgroundImage: '' }
    // The former styles are copied, so that the edit still holds them after the model's own have
    // changed.
    const data = { card: model, styles, oldStyles: { ...model.styles } }
    void sendEdit(props.onCardEvent, { src: props, type: CARD_EVENT.CHANGE_BACKGROUND, data })
  }

  // The effect event sees the props of the latest render, so the listener needn't be registered
  // again when the card or a callback changes.
  const handleSyncColor = useEffectEvent(handlePress)
  useEffect(() => {
    if (!fillEnable) return
    const listener = () => handleSyncColor()
    document.addEventListener(SYNC_COLOR, listener)
    return () => document.removeEventListener(SYNC_COLOR, listener)
  }, [fillEnable])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a surface to point at; the background also has its own panel
    <div
      className={clsx('ov-card-background', !fillEnable && 'should-create-selection-rect')}
      style={{
        width,
        height,
        backgroundColor: backgroundColor || (picture ? undefined : '#fff'),
        backgroundImage: picture && !isLocal ? cssUrl(picture) : undefined,
        backgroundSize: backgroundSize || (picture ? 'cover' : undefined),
        cursor: fillEnable ? LessonToolStore.fillCursor : undefined,
      }}
      onMouseDown={handlePress}
      onTouchStart={handlePress}
      // Else the browser follows a tap with a mouse press, and the card is filled twice.
      onTouchEnd={(event) => fillEnable && event.cancelable && event.preventDefault()}
    >
      {isLocal && <img src={picture} alt="" />}
    </div>
  )
})
