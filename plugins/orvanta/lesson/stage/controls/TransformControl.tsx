/*
 * Draws the control of a selected component: a border that moves it, handles that size and turn
 * it, and a pivot point. The handles share one region, one hidden flag and one drag callback, and
 * are drawn in a group that carries the box's transform without its scale. The context menu stays
 * outside that group and appears only while no components are moving.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { INTERACTION_MODES } from '../card/modes.ts'
import { ANCHOR_TYPES } from './anchors/InteractionAnchor.tsx'
import { PivotAnchor } from './anchors/PivotAnchor.tsx'
import { ResizeAnchors } from './anchors/ResizeAnchors.tsx'
import { RotateAnchor } from './anchors/RotateAnchor.tsx'
import { TranslationAnchor } from './anchors/TranslationAnchor.tsx'
import { freedomsOf } from './cardInteractions.ts'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'

/** What isn't said follows from the component's restrictors and the interaction mode. */
export interface TransformControlProps extends ControlProps {
  canTranslate?: boolean
  canRotate?: boolean
  canScaleX?: boolean
  canScaleY?: boolean
  canReorigin?: boolean
}

/** The frame of a selected component, with the handles that move, turn and size it. */
export function TransformControl(props: TransformControlProps) {
  const { model, scaleFactor, inBuilder, hideAnchors, clickThrough, contextMenuEnable, movingComponents = [] } = props
  const box = controlBox('TransformControl', model, scaleFactor)
  const free = freedomsOf(model, inBuilder)
  // A default steps in only for undefined, so an explicit false from the caller wins even where
  // the component or the mode would allow the handle.
  const { canTranslate = true, canReorigin = props.interactionMode === INTERACTION_MODES.EDIT_ORIGIN } = props
  // One resize freedom supplies both axes; a caller can still lock one of them by passing false
  // for it.
  const { canRotate = free.rotate, canScaleX = free.resize, canScaleY = free.resize } = props
  const region = regionOf(box)
  // Spread first into each handle, so props written after it win: the pivot's hidden={false} keeps
  // it visible while hideAnchors hides the others.
  const anchor = { transform: region, hidden: hideAnchors, onDragStart: props.onDragStart }
  return (
    <g style={{ pointerEvents: 'auto' }}>
      <g transform={box.svgTransformWithoutScale}>
        {canTranslate && (
          <TranslationAnchor
            {...anchor}
            type={ANCHOR_TYPES.BORDER}
            clickThrough={clickThrough}
            onDoubleClick={(event) => props.onDoubleClick?.(event, model)}
          />
        )}
        <ResizeAnchors
          {...anchor}
          yields
          {...{ canScaleX, canScaleY }}
          isText={model.type === COMPONENT_TYPE.TEXT}
          rangle={box.rangle}
          onStep={props.onStep}
        />
        {canRotate && <RotateAnchor {...anchor} yields />}
        {canRotate &&
          hideAnchors &&
          model.blob.currentAngle !== undefined &&
          RotateAnchor.renderCurrentAngle(region, model)}
        {canReorigin && <PivotAnchor {...anchor} hidden={false} />}
      </g>
      {contextMenuEnable && movingComponents.length === 0 && <ComponentContextMenuWrapper {...props} box={box} />}
    </g>
  )
}
