/*
 * Lays two invisible paths over a component, one that catches presses on its outline and one for
 * its inside. A press takes the colour chosen in LessonToolStore, works out which styles change,
 * and raises them as a single STYLES_UPDATE event. The model itself isn't touched here.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { Color } from '#foundation/utils/Color.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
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
  // Anything but a shape is pressed as a plain rectangle. The path is in model units, and the
  // group around it applies the zoom.
  const path =
    model.type === COMPONENT_TYPE.SHAPE ? ShapePaths.fromFundaraModel(model) : ShapePaths.rect(0, 0, box.w, box.h)
  const target = { d: path.encode(), fill: 'transparent', stroke: 'transparent', cursor: LessonToolStore.fillCursor }

  function updateColorProperty(property: 'fill' | 'stroke'): void {
    // Each changed style is listed with its old value, which is undefined if the style wasn't set
    // before.
    const styles = Object.entries(coloured(model, property, LessonToolStore.fillColor)).map(([name, value]) => ({
      property: name,
      value,
      old: model.styles[name],
    }))
    const data = { cardId: cardModel?.id, component: model, changes: { styles } }
    onComponentEvent?.({ src: props, type: COMPONENT_EVENT.STYLES_UPDATE, data })
  }

  function handleFillPress(): void {
    // An open polyline has no inside: what is pressed there is the card.
    if (ShapePaths.isOpenPolyline(model))
      document.dispatchEvent(new Event('CardBackground-syncColor', { bubbles: true }))
    else updateColorProperty('fill')
  }

  // The outline's band is 8 units wider than the stroke, 4 on each side, so that a thin line can
  // be hit: a width of 2 gives 10, and a missing width still gives 8. The path for the inside
  // comes later and lies on top, so a press where the two overlap counts as inside.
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

/** A text box is coloured by its box's own styles, once the tool bar has set these. */
function coloured({ type, styles }: Component, property: 'fill' | 'stroke', color: string): ComponentStyles {
  const ofBox = property === 'fill' ? 'backgroundColor' : 'borderColor'
  // A shape, or a box whose own style isn't set, changes one style only.
  if (type === COMPONENT_TYPE.SHAPE || !styles[ofBox]) return { [property]: color }
  const { fillOpacity, strokeOpacity, baseOpacity } = styles
  // The blending gets just the new colour and the opacities. Of its result only two entries are
  // taken, so a fill changes fill and backgroundColor and leaves the stored opacities as they are.
  const look = { [property]: color, fillOpacity, strokeOpacity, baseOpacity }
  const blended = Color.blendIntraComponentOpacity({ styles: look as ComponentStyles }).styles
  return { [property]: blended[property], [ofBox]: blended[ofBox] }
}
