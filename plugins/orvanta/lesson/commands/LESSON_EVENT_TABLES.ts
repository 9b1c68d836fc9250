import { CARD_EVENT, CARD_RATIO, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'

/** What views ask to be done with the lesson as a whole. The desktop shell raises the same names. */
export const LESSON_EVENT = Object.freeze({
  ADD_DRIVE_ITEM_IN_NEW_CARD: 'lesson:add_drive_item_in_new_card',
  CARD_NOTE_CHANGED: 'lesson:card_note_changed',
  CARD_RATIO_CHANGED: 'lesson:card_ratio_changed',
  LESSON_PROPERTIES_CANCELLED: 'lesson:properties_cancelled',
  LESSON_PROPERTIES_CHANGED: 'lesson:properties_changed',
  SELECT_CARD_NOTE: 'lesson:select_card_note',
  THEME_CHANGED: 'lesson:theme_changed',
  TOOL_ACTIVATE_PANEL: 'lesson:tool_activate_panel',
  TOOL_DEACTIVATE_PANEL: 'lesson:tool_deactivate_panel',
  OPEN_COLLAB_CHANGED: 'lesson:open:collaboration:changed',
  LESSON_UPLOAD: 'lesson:upload',
})

/** The tools that the builder and the editing controller know by name; most of them open a panel. */
export const TOOL_NAME = Object.freeze({
  IMPORT_LBA: 'IMPORT_LBA',
  ADD_CARD_TO_LESSON: 'ADD_CARD_TO_LESSON',
  CHANGE_BACKGROUND: 'CHANGE_BACKGROUND',
  CHANGE_BACKGROUND_LOCAL: 'CHANGE_BACKGROUND_LOCAL',
  DRIVE: 'drive',
  CARD_NOTES: 'CARD_NOTES',
  CARD_ACTIONS: 'cardActions',
  PROPERTIES: 'properties',
  THEME: 'switchTheme',
  EMBEDDABLE: 'embeddable',
  CARD_SETUP: 'cardSetup',
  PRINT: 'print',
  UNDO: 'undo',
  REDO: 'redo',
  SHARE_URL: 'shareUrl',
  SELECTOR: 'selector',
  WIDGETS: 'widgets',
})

/** @public */
export const LESSON_EVENT_TABLES = Object.freeze({
  COMPONENT_EVENT,
  CARD_EVENT,
  LESSON_EVENT,
  TOOL_NAME,
  CARD_RATIO,
})
