import type { KeyboardEvent, MouseEvent } from 'react'
import { ComponentEditingService } from '../../commands/ComponentEditingService.ts'
import { COMPONENT_TRIGGER, getOnStart, getOnSuccess, getRuntime, getTriggerType } from '../../model/actions/runtime.ts'
import { describeComponent } from '../keyboard/describeComponent.ts'
import { createPointerEvents, isPrimaryPress, type PointerRecord } from './createPointerEvents.ts'
import { controlBox } from './frames.ts'
import { type ControlProps, dragStartOf } from './interaction.ts'

/** In front of a class: a press carries out the component's click action, also one by key, or begins its drag. */
export function ActionClickControl(props: ControlProps) {
  const { model, cardModel: card, scaleFactor, selectedComponents = [], onSelectionDidCreate } = props
  const box = controlBox('ActionClickControl', model, scaleFactor)

  const runtime = getRuntime(model)
  const trigger = getTriggerType(runtime)

  function act(): void {
    if (!card) return
    ComponentEditingService.clearSelection({ src: props, card, components: selectedComponents })
    ComponentEditingService.invokeRuntime({ src: props, card, ops: getOnSuccess(runtime) })
  }

  function handlePress(press: PointerRecord): void {
    if (!card || !isPrimaryPress(press.event)) return
    if (trigger === COMPONENT_TRIGGER.CLICK) act()
    else if (trigger === COMPONENT_TRIGGER.DRAG) {
      // A press that begins no drag, being a second finger's, mustn't leave a clone behind.
      if (onSelectionDidCreate?.(press.event, dragStartOf(press), [model]) === false) return
      ComponentEditingService.invokeRuntime({ src: props, card, ops: getOnStart(runtime) })
    }
  }

  function handleKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    act()
  }

  // A pointer's click comes after its press, which has acted already.
  const button = trigger === COMPONENT_TRIGGER.CLICK && {
    role: 'button',
    tabIndex: 0,
    'aria-label': describeComponent(model),
    onClick: ({ detail }: MouseEvent) => detail === 0 && act(),
    onKeyDown: handleKeyDown,
  }
  return (
    <g transform={box.svgTransformWithoutScale}>
      <rect
        {...button}
        {...createPointerEvents({ onPointerDown: handlePress })}
        // Else the page would make a click of its own for a tap.
        className="ignore-touch"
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
