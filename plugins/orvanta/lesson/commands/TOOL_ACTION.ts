/*
 * Lists the names of the tool bar's actions in one frozen object, so that senders and receivers
 * share the same keys.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'

/** What a click on an item of a tool bar stands for. */
export const TOOL_ACTION = Object.freeze(
  namesOf(
    'SELECTOR_MODE',
    'TEXT_RECOGNITION_SELECTOR_MODE',
    'PEN_MODE',
    'HIGHLIGHTER_MODE',
    'ERASER_MODE',
    'FILL_MODE',
    'DRAWING_STYLE',
    'LINK_ASSESSMENT',
    'TOGGLE_EMBEDDABLE',
    'VIEW_RESET',
    'VIEW_ZOOM_IN',
    'VIEW_ZOOM_OUT',
    'VIEW_ZOOM_CHANGE',
    'SHARE_CARD',
    'SHARE_STUDENT_CARD_WITH_GROUP',
    'SHARE_TEACHER_CARD_WITH_GROUP',
    'EXPORT_LESSON',
    'TOGGLE_HEADER',
    'TOGGLE_CAROUSEL',
    'TOGGLE_WHITEBOARD',
    'TOGGLE_TOOL_TEXT',
    'TOGGLE_THEME_PANEL',
    'TOGGLE_INSERT_PANEL',
    'TOGGLE_CARD_RESOLUTION_PANEL',
    'TOGGLE_PROPERTIES_PANEL',
    'TOGGLE_PRINT_PANEL',
    'TOGGLE_COLLABORATION_PANEL',
  ),
)

/**
 * Derived from the object above, so a name added to or removed from the list changes this type
 * with it, and a misspelt action fails to compile.
 */
export type ToolAction = keyof typeof TOOL_ACTION
