import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { LessonEditStore, LessonSessionStore, LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { Component } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import { readPixels } from '../../model/readPixels.ts'
import { type Box, boxAround, type Point } from '../geometry/Point.ts'
import type { CardContainerProps } from './CardStage.tsx'
import { CardView, type CardViewProps } from './CardView.tsx'
import { INTERACTION_MODES } from './modes.ts'
import { type CardZoom, placeCard } from './placeCard.ts'
import { usePressed, useTwoFingers, useWheel } from './pointers.ts'

/** What the card does with the pointer, by the name of the active lesson tool. */
const TOOLS = new Map<string, CardViewProps>([
  ['Fill', { fillEnable: true, interactionMode: INTERACTION_MODES.FILL }],
  ['Polyline', { constructingPolyline: true }],
  ['Pen', { annotateEnable: true }],
  ['Eraser', { annotateEnable: true }],
  ['TextRecognitionSelector', { textRecognitionSelector: true }],
])

const NO_TOOL = { fillEnable: false, annotateEnable: false, textRecognitionSelector: false, interactionMode: undefined }

/** The one place where the active lesson tool and the zoom reach the card. */
export const ToolCardContainer = observer(function ToolCardContainer({ CardRender, ...props }: CardContainerProps) {
  const { zoom, zoomOverride, toolName } = LessonToolStore
  const selected = props.selectedComponents ?? LessonEditStore.currentComponents
  const fittingZoom = Math.round(100 * CardView.getScaleToFit(props.model, props.width ?? 0, props.height ?? 0))

  useEffect(() => {
    // Read anew: a zoom may have been chosen since the card was drawn.
    if (!LessonToolStore.zoomOverride) LessonToolStore.setZoom(fittingZoom)
  })

  const tool = props.readOnly ? undefined : TOOLS.get(toolName)
  const view = useSteadyView(props, zoomOverride && zoom ? zoom / 100 : undefined, selected, !tool?.annotateEnable)

  return (
    <CardRender
      {...props}
      {...NO_TOOL}
      {...tool}
      view={view}
      selectedComponents={selected}
      onFinishPolyline={props.onFinishPolyline ?? (() => LessonToolStore.setToolName('Selector'))}
      pollingShowNames={LessonSessionStore.showNames}
    />
  )
})

/**
 * The part of a zoomed card that is seen. Two fingers, the wheel and a drag of its ground move it, and so does what is
 * selected; but not while a finger or the mouse is down, or a press on something half hidden would drag it.
 */
function useSteadyView(
  { model, width = 0, height = 0 }: CardViewProps,
  scale: number | undefined,
  selected: readonly Component[],
  pansByTouch: boolean,
): CardZoom | undefined {
  const isPressed = usePressed()
  const [middle, setMiddle] = useState<Point>()
  const shown = useRef('')
  const card = getCardSize(model)
  const focus = focusOn(selected)
  const wanted = scale && focus ? JSON.stringify([model?.id, scale, focus]) : ''
  const middleAt = (offset: Point, at: number) => ({ x: (width / 2 - offset.x) / at, y: (height / 2 - offset.y) / at })

  let current = scale ? middle : undefined
  if (scale && !isPressed && wanted !== shown.current) {
    shown.current = wanted
    if (focus) current = middleAt(placeCard(card, { width, height }, scale, { focus, middle }), scale)
  }
  if (current !== middle) setMiddle(current)

  const move = (dx: number, dy: number) => {
    if (!scale) return
    const place = (at?: Point) => placeCard(card, { width, height }, scale, { middle: at })
    // Several moves may come before the next drawing.
    setMiddle((last) => {
      const { x, y } = place(last)
      return middleAt(place(middleAt({ x: x + dx, y: y + dy }, scale)), scale)
    })
  }
  const isHere = (target: Element) => Boolean(target.closest(`[data-card-id="${model?.id}"]`))
  useTwoFingers((target, dx, dy) => pansByTouch && isHere(target) && move(dx, dy))
  useWheel((target, dx, dy) => isHere(target) && move(dx, dy))
  if (!scale) return undefined
  const isCut = card.width * scale > width || card.height * scale > height
  return { scale, middle: current, move: isCut ? move : undefined }
}

function focusOn(components: readonly Component[]): Box | undefined {
  const corners = components.flatMap(({ styles }) => {
    const [x, y] = [readPixels(styles.left), readPixels(styles.top)]
    return [
      { x, y },
      { x: x + readPixels(styles.width, 100), y: y + readPixels(styles.height, 100) },
    ]
  })
  return corners.length > 0 ? boxAround(corners) : undefined
}
