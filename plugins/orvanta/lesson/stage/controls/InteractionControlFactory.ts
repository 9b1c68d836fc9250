/*
 * Picks the list of React controls to show on a component, from its type, the card mode, the
 * interaction mode and whether a co-editor holds it. Control passes through layers, and the first
 * that answers wins: types without controls get an empty list, then come the hold, the triggers
 * and anchors outside the builder, the type's own chooser, and last the standard table. An empty
 * list counts as an answer and ends the search, while false or undefined passes it on. Nothing is
 * kept between calls; the tables are only read.
 */
import type { ComponentType } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { hasTrigger } from '../../model/actions/runtime.ts'
import type { Component } from '../../model/Component.ts'
import { CARD_MODES, type CardMode, INTERACTION_MODES, type InteractionMode } from '../card/modes.ts'
import { ShapePaths } from '../geometry/ShapePaths.ts'
import { ActionClickControl } from './ActionClickControl.tsx'
import { ActionStateControl } from './ActionStateControl.tsx'
import { CropControl } from './CropControl.tsx'
import { componentShouldBeAncored } from './cardInteractions.ts'
import { FillControl } from './FillControl.tsx'
import type { ControlProps } from './interaction.ts'
import { LineControl } from './LineControl.tsx'
import { NoOpActivityControl } from './NoOpActivityControl.tsx'
import { SelectedByUserControl } from './SelectedByUserControl.tsx'
import { ClickThroughSelectionControl, SelectionControl } from './SelectionControl.tsx'
import { TransformControl } from './TransformControl.tsx'
import { TransformRevealer } from './TransformRevealer.tsx'
import { VertexControl } from './VertexControl.tsx'

export type Control = ComponentType<ControlProps>

export interface ControlOptions {
  /** A co-editor has the component selected. */
  isHeld?: boolean
}

/** A type's own controls for a mode; nothing leaves it to the standard ones. */
type Chooser = (model: Component, cardMode: CardMode, mode: InteractionMode) => Control[] | false | undefined

const { FILL, ACTION, SELECT, TRANSFORM, CROP_IMAGE, EDIT_ORIGIN, EDIT_POINTS } = INTERACTION_MODES
const { BUILDER } = CARD_MODES

const STANDARD_CONTROLS: Partial<Record<InteractionMode, Control[]>> = {
  [SELECT]: [ClickThroughSelectionControl],
  [TRANSFORM]: [TransformControl],
  [EDIT_ORIGIN]: [TransformControl],
  [ACTION]: [ActionStateControl],
}

const LINE_CONTROLS: typeof STANDARD_CONTROLS = { [TRANSFORM]: [LineControl] }
const SHAPE_CONTROLS: typeof STANDARD_CONTROLS = { [FILL]: [FillControl], [EDIT_POINTS]: [VertexControl] }

const chooseForActivity: Chooser = (_, cardMode, mode) => {
  if (cardMode === BUILDER) return mode === SELECT || mode === TRANSFORM ? [NoOpActivityControl] : []
  return mode === SELECT ? [ClickThroughSelectionControl] : []
}

/**
 * A type without an entry here gets the standard controls. Within an entry, `[]` means no control
 * at all, whereas `false` or `undefined` falls back, so swapping one for the other changes what
 * shows.
 */
const CHOOSERS: Record<string, Chooser | undefined> = {
  [COMPONENT_TYPE.TEXT]: (_, __, mode) => mode === FILL && [FillControl],
  // An open shape has its own entry for transforming only. When filled, its lookup gives undefined
  // and the shape's entry is used; in select mode both are undefined and the standard control
  // follows.
  [COMPONENT_TYPE.SHAPE]: (model, _, mode) =>
    (ShapePaths.isOpenShape(model) && LINE_CONTROLS[mode]) || SHAPE_CONTROLS[mode],
  [COMPONENT_TYPE.IMAGE]: (_, cardMode, mode) => mode === CROP_IMAGE && (cardMode === BUILDER ? [CropControl] : []),
  [COMPONENT_TYPE.AUDIO]: (_, cardMode, mode) => mode === SELECT && cardMode === BUILDER && [SelectionControl],
  [COMPONENT_TYPE.LEARNINGACTIVITY]: chooseForActivity,
  [COMPONENT_TYPE.LEARNING_ACTIVITY]: chooseForActivity,
  [COMPONENT_TYPE.TOOL]: ({ blob }) => (blob?.toolType === 'calculator' ? [ClickThroughSelectionControl] : []),
  [COMPONENT_TYPE.REVEALER]: (_, __, mode) => {
    if (mode === SELECT || mode === TRANSFORM) return [TransformRevealer]
    return mode === ACTION ? [SelectionControl] : []
  },
}

/** What no view draws a box for. */
const WITHOUT_CONTROLS: string[] = [
  COMPONENT_TYPE.SCRIBBLE,
  COMPONENT_TYPE.HIGHLIGHT,
  COMPONENT_TYPE.SVG,
  COMPONENT_TYPE.PATH,
  COMPONENT_TYPE.POLL,
  COMPONENT_TYPE.POLL_BUBBLE,
  COMPONENT_TYPE.POLL_BUBBLE_CONNECTOR,
]

/**
 * A type string that is not among the values of COMPONENT_TYPE is absent here too, so it gets no
 * controls rather than the standard ones.
 */
const WITH_CONTROLS = new Set<string>(Object.values(COMPONENT_TYPE).filter((type) => !WITHOUT_CONTROLS.includes(type)))

/** Which controls a component shows. */
export const InteractionControlFactory = {
  create(
    model: Component,
    cardMode: CardMode = BUILDER,
    mode: InteractionMode = TRANSFORM,
    options: ControlOptions = {},
  ) {
    return WITH_CONTROLS.has(model.type)
      ? applyStandardInteractions(CHOOSERS[model.type])(model, cardMode, mode, options)
      : []
  },
}

/** Puts what holds for all types around the choice of one: a co-editor's hold, and actions and anchors before a class. */
export function applyStandardInteractions(choose?: Chooser) {
  return (model: Component, cardMode: CardMode, mode: InteractionMode, { isHeld }: ControlOptions = {}): Control[] => {
    // This comes first so that a hold wins in every mode, even over a trigger or an anchor.
    if (isHeld) return [SelectedByUserControl]
    if (cardMode !== BUILDER && (mode === SELECT || mode === TRANSFORM)) {
      // The trigger is asked before the anchor, so an anchored component that has an action can
      // still be pressed or dragged for it.
      if (hasTrigger(model)) return [ActionClickControl]
      // An anchored cover can still be taken off.
      if (componentShouldBeAncored(cardMode, model) && model.type !== COMPONENT_TYPE.REVEALER) return []
    }
    // An empty array is truthy, so a chooser's `[]` stops here and does not reach the standard
    // table.
    return choose?.(model, cardMode, mode) || STANDARD_CONTROLS[mode] || []
  }
}
