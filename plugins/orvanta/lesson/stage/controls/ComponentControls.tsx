/*
 * Draws a list of controls for one component, all from the same copy of its model, so that they
 * stay together during a gesture.
 */
import { Fallible } from '../card/Fallible.tsx'
import type { Control } from './InteractionControlFactory.ts'
import type { ControlProps } from './interaction.ts'
import { useMovingCopy } from './MovingComponents.ts'

/** The controls of one component. They alone draw again while a gesture changes it. */
export function ComponentControls({ controls, model: record, ...props }: ControlProps & { controls: Control[] }) {
  const model = useMovingCopy(record)
  // Identity is the whole test: any object other than the record counts as a gesture under way,
  // which hides the anchors.
  const isMoving = model !== record
  return (
    <Fallible record={record} fallback={() => null}>
      {controls.map((Control) => (
        <Control
          key={Control.name}
          {...props}
          model={model}
          hideAnchors={isMoving}
          movingComponents={isMoving ? [model] : []}
        />
      ))}
    </Fallible>
  )
}
