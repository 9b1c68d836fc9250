import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { LessonEditStore, LessonSessionStore, LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { Component } from '../../model/Component.ts'
import { readPixels } from '../../model/readPixels.ts'
import { type Box, boxAround } from '../geometry/Point.ts'
import type { CardContainerProps } from './CardStage.tsx'
import { CardView, type CardViewProps } from './CardView.tsx'
import { INTERACTION_MODES } from './modes.ts'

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
    if (zoom === undefined || !zoomOverride) LessonToolStore.setZoom(fittingZoom)
  })

  return (
    <CardRender
      {...props}
      {...NO_TOOL}
      {...(!props.readOnly && TOOLS.get(toolName))}
      view={zoomOverride && zoom ? { scale: zoom / 100, focus: focusOn(selected) } : undefined}
      selectedComponents={selected}
      onFinishPolyline={props.onFinishPolyline ?? (() => LessonToolStore.setToolName('Selector'))}
      pollingShowNames={LessonSessionStore.showNames}
      pollingSessionActivity={LessonSessionStore.sessionActivity}
    />
  )
})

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
