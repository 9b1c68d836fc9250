/*
 * Offers the card's shapes in a panel and remembers the last pick in `LessonToolStore`. Both the
 * panel and the repeating button end in `add`, which either switches to the drawing tool for a
 * polyline or puts a new shape into a `ShapeQueue`. The queue may still hold shapes when the tool
 * goes away or when others need the card complete, so its `flush` is registered as a pending
 * change.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonActiveCardStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { DropdownSection, ToolChoices } from '../bar/base/dropdownParts.tsx'
import { newShape } from '../bar/shapes/newShape.ts'
import { ShapePicture, shapeChoices } from '../bar/shapes/ShapePicture.tsx'
import { CARD_SHAPES, type OfferedShape } from '../bar/shapes/shapeLists.ts'
import { LessonToolButton } from './frame/LessonToolButton.tsx'
import { activateTool } from './frame/LessonToolItem.tsx'
import { LessonToolPanel, usePanel } from './frame/LessonToolPanel.tsx'
import type { Needs } from './frame/ToolBar.tsx'
import { ShapeQueue } from './ShapeQueue.ts'

/**
 * One constant for starting the tool, for telling whether it is active and for the component's
 * `toolName`, which have to agree.
 */
const TOOL_NAME = 'Polyline'

/** Adds shapes. After the first pick its button adds another of that kind. */
export const ToolShapes = Object.assign(
  observer(function ToolShapes({ onComponentEvent }: Needs<'onComponentEvent'>) {
    const { disableTools, card } = LessonActiveCardStore
    const { tooltip, shapes: names } = lang.lessonTools.toolShapes
    // A remembered shape that is not in `CARD_SHAPES` counts as none, and the plain button that
    // only opens the panel is shown.
    const current = CARD_SHAPES.find((type) => type === LessonToolStore.currentShape)
    const panel = usePanel(disableTools)
    // Made once and kept over renders. A new queue for each render would forget its running pause,
    // and quick picks would no longer be gathered.
    const [queue] = useState(() => new ShapeQueue())
    useEffect(() => {
      const unregister = registerPendingChanges(queue.flush)
      // Flushes last, so shapes picked within the final pause still reach their card when the tool
      // is removed.
      return () => {
        unregister()
        queue.flush()
      }
    }, [queue])

    // The pick is remembered even if nothing can be added because there is no active card. A
    // polyline needs no card here, as it is drawn by its own tool and skips the queue.
    function add(type: OfferedShape): void {
      panel.hide()
      LessonToolStore.setCurrentShape(type)
      EditorStateStore.blurCurrentEditor()
      if (type === 'polyline') activateTool(TOOL_NAME)
      else if (card) queue.add(onComponentEvent, card.id, newShape(type, card))
    }

    const look = { tooltip, disabled: disableTools, expanded: panel.showPanel }
    const button = current ? (
      <LessonToolButton
        {...look}
        split
        repeats
        sticky={LessonToolStore.toolName === TOOL_NAME}
        action={() => add(current)}
        onTopCaret={panel.show}
      >
        <ShapePicture type={current} />
      </LessonToolButton>
    ) : (
      <LessonToolButton {...look} icon="p-icon-shapes" onTopCaret action={panel.show} />
    )
    const choices = shapeChoices(CARD_SHAPES).map((choice) => ({ ...choice, text: names[choice.value] }))
    return (
      <LessonToolPanel {...{ panel, button }} wrapperCls="ov-lesson-tools-shapes">
        <DropdownSection title={tooltip}>
          <ToolChoices className="shape-library ov-tool-shapes-list" choices={choices} onChoose={add} />
        </DropdownSection>
      </LessonToolPanel>
    )
  }),
  { toolName: TOOL_NAME },
)
