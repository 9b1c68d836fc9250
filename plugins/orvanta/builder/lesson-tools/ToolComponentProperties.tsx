/*
 * Edits the look of the selected components through a look kept in a store. Selecting something
 * copies its look into that store, the panel shows the store's look on copies of the selection,
 * and a change is merged into the store before it is written to the components. The store is
 * therefore ahead of the components while a value is still being adjusted.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonActiveCardStore, LessonEditStore } from '#lesson/commands/lessonToolStores.ts'
import { ToolEvents } from '#lesson/commands/ToolEvents.ts'
import type { ComponentStyles } from '#lesson/model/Component.ts'
import { PropertySections, rememberShapeStyles } from '../bar/style/PropertySections.tsx'
import { ofType } from '../bar/style/restyle.ts'
import { lookInStore, readLook, withLook } from './componentLook.ts'
import { LessonToolButton } from './frame/LessonToolButton.tsx'
import { LessonToolPanel, usePanel } from './frame/LessonToolPanel.tsx'
import type { Needs } from './frame/ToolBar.tsx'

/** Shows the look of the first selected component, and gives that look, with each change, to all selected ones. */
export const ToolComponentProperties = observer(function ToolComponentProperties(props: Needs<'onComponentEvent'>) {
  const selected = LessonEditStore.currentComponents
  // One text or shape in the selection is enough. Without one, `first` is undefined, which
  // disables the button and leaves the store as it was.
  const first = selected.some(ofType(COMPONENT_TYPE.TEXT, COMPONENT_TYPE.SHAPE)) ? selected[0] : undefined
  const disabled = LessonActiveCardStore.disableTools || !first
  const panel = usePanel(disabled)
  const [propMode, setPropMode] = useState('fill')

  // Runs again when `first` is another object, so the panel starts from the new selection's look
  // and not from the last one edited.
  useEffect(() => {
    if (!first) return
    readLook(first.styles)
    if (first.type === COMPONENT_TYPE.SHAPE) rememberShapeStyles(first.styles)
  }, [first])

  // While `isAdjusting` is true only the store changes, so the panel follows the pointer and no
  // edit is sent. Ten adjusting calls and a final one make a single update.
  function handleChange(changes: ComponentStyles, isAdjusting = false): void {
    readLook({ ...lookInStore(), ...changes })
    if (isAdjusting) return
    // Built from the merged look in the store, not from `changes` alone. `changed` keeps the order
    // of `selected`, so old and new components match by position.
    const changed = selected.map((component) => withLook(component, lookInStore()))
    ToolEvents.updateComponents(props.onComponentEvent, selected, changed)
  }

  const button = (
    <LessonToolButton
      onTopCaret
      icon="p-icon-palette"
      tooltip={lang.lessonTools.toolComponentProperties.tooltip}
      disabled={disabled}
      expanded={panel.showPanel}
      action={panel.show}
    />
  )
  return (
    <LessonToolPanel {...{ panel, button }}>
      <PropertySections
        components={selected.map((component) => ({ ...component, styles: lookInStore() }))}
        section={[propMode, setPropMode]}
        onChange={handleChange}
      />
    </LessonToolPanel>
  )
})
