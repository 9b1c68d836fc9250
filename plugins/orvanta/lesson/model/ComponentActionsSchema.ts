// Kept for its names: nothing in the product uses this file.

import { build } from '#foundation/records/Schema.ts'

/**
 * Describes an action to `build` from its smallest parts up: switches, sounds and operations come
 * first, because the larger schemas take the finished ones as field types and a constant can't be
 * read before its line has run. What is keyed by target ids is marked as JSON, as its keys differ
 * from action to action.
 */
const COMPONENT_MODELS = { json: true } as const
const SwitchSchema = build({ enabled: Boolean })
const SoundSchema = build({ sound: String })

/**
 * One shape serves all lists of operations, so which fields are filled depends on `type`. `target`
 * is a list here, while `RuntimeOperation` also allows a single text.
 */
export const RuntimeOperationSchema = build({
  type: String,
  target: [String],
  top: Number,
  left: Number,
  url: String,
  order: String,
  nav: String,
  cardId: String,
})

export const TriggerSchema = build({
  type: String,
  target: String,
  start: [RuntimeOperationSchema],
  success: [RuntimeOperationSchema],
  failure: [RuntimeOperationSchema],
})

export const RestrictorsSchema = build({
  anchor: Boolean,
  anchorMove: Boolean,
  anchorResize: Boolean,
  anchorRotate: Boolean,
  axisX: Boolean,
  axisY: Boolean,
  rotateClockwise: Boolean,
  rotateCounterClockwise: Boolean,
  snapToGrid: Number,
})

export const BuilderActionsSchema = build({
  anchor: SwitchSchema,
  cloneOnDrag: SwitchSchema,
  showAndHide: build({
    hideOnPlay: Boolean,
    showComponentModels: COMPONENT_MODELS,
    hideComponentModels: COMPONENT_MODELS,
    hiddenFirstComponentModels: COMPONENT_MODELS,
  }),
  reorder: build({ order: String, componentModels: COMPONENT_MODELS }),
  dragAndDrop: build({ success: SoundSchema, failure: SoundSchema, componentModels: COMPONENT_MODELS }),
  goToCard: build({ nav: String, cardId: String }),
})

export const ComponentActionsSchema = build({
  builder: BuilderActionsSchema,
  play: [RuntimeOperationSchema],
  builderPlay: [RuntimeOperationSchema],
  restrictors: RestrictorsSchema,
  trigger: TriggerSchema,
})
