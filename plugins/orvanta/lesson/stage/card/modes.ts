/** In which mode a card is drawn, as its components and their controls see it. */
export const CARD_MODES = Object.freeze({
  BUILDER: 1,
  PRESENTER: 2,
  LEARNER: 4,
  STATIC: 8,
  THUMB: 16,
  ASSESSMENT_LEARNER: 32,
  PLANNER_THUMB: 64,
  PRESENTER_THUMB: 128,
})

const { ASSESSMENT_LEARNER: _, ...DISPLAY_MODES } = CARD_MODES

/** The modes that choose a card's renderer. */
export const CARD_VIEW_MODE = Object.freeze({ ...DISPLAY_MODES, PRESENTER_ALT: 256, SCREEN_CAPTURE: 512 })

export type CardMode =
  (typeof CARD_MODES)[keyof typeof CARD_MODES] | (typeof CARD_VIEW_MODE)[keyof typeof CARD_VIEW_MODE]

export const THUMB_MODES: ReadonlySet<CardMode> = new Set([
  CARD_MODES.THUMB,
  CARD_MODES.PLANNER_THUMB,
  CARD_MODES.PRESENTER_THUMB,
])

/** Chooses which controls a component shows. */
export const INTERACTION_MODES = Object.freeze({
  FILL: 'fill',
  ACTION: 'action',
  SELECT: 'select',
  CONNECT: 'connect',
  TRANSFORM: 'transform',
  CROP_IMAGE: 'cropImage',
  EDIT_ORIGIN: 'editOrigin',
  EDIT_POINTS: 'editPoints',
})

export type InteractionMode = (typeof INTERACTION_MODES)[keyof typeof INTERACTION_MODES]
