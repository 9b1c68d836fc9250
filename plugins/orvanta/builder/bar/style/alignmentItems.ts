/*
 * Builds one tool for each alignment action, in the order of the table. Class name and icon come
 * from the action's own string, so it has to be in camel case: `alignHorizontalLeft` gives
 * `ComponentAlignHorizontalLeft` and `p-icon-align-horizontal-left`. They appear from two selected
 * components on.
 */
import { lang } from '#foundation/locale/lang.ts'
import { COMPONENT_ACTION_TYPES as ACTION } from '#lesson/commands/COMPONENT_ACTION_TYPES.ts'
import { defineTool } from '../base/defineTool.ts'
import { ToolItem } from '../base/ToolItem.tsx'

const { horizontal, vertical } = lang.tools.alignment

/** `ComponentAlignHorizontalLeft` and its five fellows: each is named after its action, and so is its icon. */
export const ALIGNMENT_ITEMS = Object.entries({
  [ACTION.ALIGN_HORIZONTAL_LEFT]: horizontal.left,
  [ACTION.ALIGN_HORIZONTAL_CENTER]: horizontal.center,
  [ACTION.ALIGN_HORIZONTAL_RIGHT]: horizontal.right,
  [ACTION.ALIGN_VERTICAL_TOP]: vertical.top,
  [ACTION.ALIGN_VERTICAL_MIDDLE]: vertical.middle,
  [ACTION.ALIGN_VERTICAL_BOTTOM]: vertical.bottom,
}).map(([action, text]) =>
  defineTool(
    ToolItem,
    `ComponentA${action.slice(1)}`,
    { action, text, iconCls: `p-icon-${action.replace(/[A-Z]/g, '-$&').toLowerCase()}` },
    ({ selectedComponents = [] }) => selectedComponents.length > 1,
  ),
)
