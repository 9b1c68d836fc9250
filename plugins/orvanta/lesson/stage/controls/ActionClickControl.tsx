import { ComponentEditingService } from '../../commands/ComponentEditingService.ts'
import { COMPONENT_TRIGGER, getOnStart, getOnSuccess, getRuntime, getTriggerType } from '../../model/actions/runtime.ts'
import { createPointerEvents, isPrimaryPress, type PointerRecord } from './createPointerEvents.ts'
import { controlBox } from './frames.ts'
import { type ControlProps, dragStartOf } from './interaction.ts'

/** In front of a class: a press carries out the component's click action, or begins its drag. */
export function ActionClickControl(props: ControlProps) {
  const { model, cardModel: card, scaleFactor, selectedComponents = [], onSelectionDidCreate } = props
  const box = controlBox('ActionClickControl', model, scaleFactor)

  function handlePress(press: PointerRecord): void {
    if (!card || !isPrimaryPress(press.event)) return
    const runtime = getRuntime(model)
    const trigger = getTriggerType(runtime)
    if (trigger === COMPONENT_TRIGGER.CLICK) {
      ComponentEditingService.clearSelection({ src: props, card, components: selectedComponents })
      ComponentEditingService.invokeRuntime({ src: props, card, ops: getOnSuccess(runtime) })
    } else if (trigger === COMPONENT_TRIGGER.DRAG) {
      // A press that begins no drag, being a second finger's, mustn't leave a clone behind.
      if (onSelectionDidCreate?.(press.event, dragStartOf(press), [model]) === false) return
      ComponentEditingService.invokeRuntime({ src: props, card, ops: getOnStart(runtime) })
    }
  }

  return (
    <g transform={box.svgTransformWithoutScale}>
      <rect
        {...createPointerEvents({ onPointerDown: handlePress })}
        data-anchor-role="action-click"
        width={box.w}
        height={box.h}
        rx={10}
        ry={10}
        fill="transparent"
        style={{ cursor: 'pointer', pointerEvents: 'auto' }}
      />
    </g>
  )
}
