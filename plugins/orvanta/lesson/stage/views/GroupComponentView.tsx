/*
 * Places a box over a group, either outlined as a placeholder or carrying the action indicator;
 * with neither wanted it draws nothing.
 */
import type { ViewProps } from '../card/ViewProps.ts'
import { ComponentActionIndicator } from '../controls/ComponentActionIndicator.tsx'
import { CardGroups } from '../geometry/groups.ts'
import { Transform } from '../geometry/Transform.ts'

/** A group's members draw themselves; the group has at most an outline, or its badge. */
export function GroupComponentView({ placeholder = false, ...view }: ViewProps & { placeholder?: boolean }) {
  const { model, cardModel, actionIndicatorEnable } = view
  if (!placeholder && !actionIndicatorEnable) return null
  // With the card at hand, the badge follows bounds taken from the card's components. A
  // placeholder keeps the model's own styles.
  const group = cardModel && !placeholder ? CardGroups.ofDrawn(cardModel.components).withBounds(model) : model
  const { viewStyles } = Transform.fromFundaraStyles(group.styles)
  return (
    <div className={placeholder ? 'ov-group mod-outlined' : 'ov-group'} style={viewStyles}>
      {!placeholder && <ComponentActionIndicator mode={view.mode} model={group} scaleFactor={view.scaleFactor} />}
    </div>
  )
}
