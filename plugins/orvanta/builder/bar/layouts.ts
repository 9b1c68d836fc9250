/*
 * Arranges the tools of three bars as plain nested data: a layout holds sections, a section holds
 * entries, and an entry may be a group that holds further entries. Whether a listed tool shows is
 * decided by its own display condition, so listing it here only fixes its place. The top bar is
 * built on request, while the bottom bar and the whiteboard's bar are fixed when the module loads.
 * The two dropdown wrappers are made here because they merely combine existing tools.
 */
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ToolboxDropdown } from '../toolbox/ToolboxDropdown.ts'
import { DropdownToolWrapper } from './base/DropdownToolWrapper.tsx'
import type { ToolClass } from './base/ToolItem.tsx'
import { Camera } from './card/Camera.ts'
import { ComponentClear } from './card/ComponentClear.tsx'
import { Redo, Undo } from './card/historyItems.ts'
import { LinkAssessment } from './card/LinkAssessment.tsx'
import { Selector } from './card/Selector.ts'
import { ExitWhiteboard, ExportLesson, LocalInsert } from './card/shellItems.ts'
import { ViewZoom } from './card/ViewZoom.tsx'
import * as view from './card/viewItems.ts'
import { DrawingStyle } from './pen/DrawingStyle.tsx'
import { EraserProperty, PenProperty, TextRecognitionSelector } from './pen/PenProperty.tsx'
import { Eraser, Highlighter, Pen } from './pen/penItems.ts'
import { PenColor, PenWidth } from './pen/penPickers.tsx'
import { Shapes } from './shapes/Shapes.tsx'
import { ALIGNMENT_ITEMS } from './style/alignmentItems.ts'
import { ComponentBorderStyle } from './style/ComponentBorderStyle.tsx'
import { ComponentBorderWidth } from './style/ComponentBorderWidth.tsx'
import { ComponentFill } from './style/ComponentFill.tsx'
import { ComponentOutline } from './style/ComponentOutline.ts'
import { ComponentProperty } from './style/ComponentProperty.tsx'
import { ComponentTransparency } from './style/ComponentTransparency.tsx'
import { Fill } from './style/Fill.ts'
import * as revealer from './style/revealerItems.tsx'
import { FontFamily, FontSize } from './text/fontItems.tsx'
import { Text } from './text/Text.ts'
import { TextBackgroundColor, TextColor } from './text/TextColor.tsx'
import { TextMath } from './text/TextMath.tsx'
import * as text from './text/textItems.ts'

/** An item, a spacer, or a group of entries. */
export type ToolEntry = ToolClass | '-' | readonly ToolEntry[]

/** Sections of entries. A group without a visible item isn't drawn. */
export type ToolLayout = readonly (readonly ToolEntry[])[]

/**
 * Folds pen and highlighter into one split button for the top bar. The whiteboard's bar uses
 * `PenProperty` instead, which has both kinds in its dropdown.
 */
const PenOptions = DropdownToolWrapper({
  options: [Pen, Highlighter],
  sticky: true,
  hasSplit: true,
  dropdownWrapperCls: 'pen-options-dropdown',
})

/**
 * `disabled: false` belongs to the promise of its two entries, which are enabled on every card: a
 * disabled menu would put them out of reach.
 */
const WhiteboardMenu = DropdownToolWrapper({
  options: [ExportLesson, ExitWhiteboard],
  iconCls: 'p-icon-navicon',
  text: lang.core.header.exit,
  showLabel: true,
  disabled: false,
  preferTopAlign: true,
  dropdownWrapperCls: 'whiteboard-menu-dropdown',
})

/** Asked when a bar is made, as who is signed in decides what it offers. */
export function topTools(): ToolLayout {
  // A student gets `Embeddable` alone, anyone else gets `LinkAssessment` before it. `Insert` and
  // `LocalInsert` have groups of their own and opposite conditions, so one of these groups ends up
  // without a visible item and isn't drawn.
  return [
    [
      [view.Insert],
      [LocalInsert],
      [Selector, Shapes, Text],
      [PenOptions, Eraser],
      [ToolboxDropdown],
      [Camera],
      UserStore.isStudent() ? [view.Embeddable] : [LinkAssessment, view.Embeddable],
      [ComponentClear],
      [Fill],
    ],
    [[view.Collaboration, view.ToggleToolText], [view.ToggleHeader]],
  ]
}

/**
 * The first section has the settings of components, text and pens, the second the view and the
 * history. The pen's group is nested once more, and its tools show only while one of the
 * `penItems` is selected. With the eraser selected `PenColor` drops out, leaving `PenWidth` and
 * `DrawingStyle`.
 */
export const BOTTOM_TOOLS: ToolLayout = [
  [
    [
      ComponentFill,
      ComponentOutline,
      ComponentBorderWidth,
      ComponentBorderStyle,
      ComponentTransparency,
      revealer.ComponentRevealerMode,
      revealer.ComponentRevealerFill,
      revealer.ComponentRevealerShape,
      revealer.ComponentRevealerFillFlip,
    ],
    ALIGNMENT_ITEMS,
    [FontFamily, FontSize],
    [text.TextStyleBold, text.TextStyleItalic, text.TextStyleUnderline, text.TextStyleStrikethrough],
    [TextColor, TextBackgroundColor],
    [text.TextAlignLeft, text.TextAlignCenter, text.TextAlignRight],
    [text.TextListBullet, text.TextListOrdered],
    [TextMath],
    [text.TextStyleSubscript, text.TextStyleSuperscript],
    [text.TextIndent, text.TextOutdent],
    [[PenColor, PenWidth], [DrawingStyle]],
  ],
  [
    [view.ViewReset, view.ViewZoomIn, view.ViewZoomOut],
    [Undo, Redo],
  ],
]

/**
 * Pen, eraser and recogniser bring their settings along in their dropdowns, so colour, width and
 * drawing style have no entries here. In the same way `ViewZoom` takes the place of the two zoom
 * buttons.
 */
export const WHITEBOARD_TOOLS: ToolLayout = [
  [
    [WhiteboardMenu, view.CarouselToggle],
    [Selector, TextRecognitionSelector, Shapes, Text],
    [PenProperty, EraserProperty],
    [ToolboxDropdown, ComponentProperty, Fill],
  ],
  [
    [ViewZoom, view.ViewReset],
    [Undo, Redo],
  ],
]
