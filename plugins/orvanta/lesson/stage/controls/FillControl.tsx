import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { ShapePaths, transformOf } from '../geometry/ShapePaths.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { createPointerEvents } from './createPointerEvents.ts'
import { controlBox } from './frames.ts'
import type { ControlProps } from './interaction.ts'

/** For the fill tool: a press on the outline colours that, a press inside colours the inside. */
export function FillControl(props: ControlProps) {
  const { model, cardModel, scaleFactor, onComponentEvent } = props
  controlBox('FillControl', model, scaleFactor)
  const box = transformOf(model)
  const path =
    model.type === COMPONENT_TYPE.SHAPE ? ShapePaths.fromFundaraModel(model) : ShapePaths.rect(0, 0, box.w, box.h)
  const target = { d: path.encode(), fill: 'transparent', stroke: 'transparent', cursor: LessonToolStore.fillCursor }

  function updateColorProperty(property: 'fill' | 'stroke'): void {
    const changes = { styles: [{ property, value: LessonToolStore.fillColor, old: model.styles[property] }] }
    const data = { cardId: cardModel?.id, component: model, changes }
    onComponentEvent?.({ src: props, type: COMPONENT_EVENT.STYLES_UPDATE, data })
  }

  function handleFillPress(): void {
    // An open polyline has no inside: what is pressed there is the card.
    if (ShapePaths.isOpenPolyline(model))
      document.dispatchEvent(new Event('CardBackground-syncColor', { bubbles: true }))
    else updateColorProperty('fill')
  }

  return (
    <g transform={`scale(${scaleFactor}) ${box.svgTransform}`} data-anchor-role="fill">
      <path
        {...target}
        {...createPointerEvents({ onPointerDown: () => updateColorProperty('stroke') })}
        strokeWidth={(toPixels(model.styles.strokeWidth) ?? 0) + 8}
        pointerEvents="visibleStroke"
      />
      <path
        {...target}
        {...createPointerEvents({ onPointerDown: handleFillPress })}
        strokeWidth={0}
        pointerEvents="visibleFill"
      />
    </g>
  )
}
