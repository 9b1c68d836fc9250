import { DropdownToolWrapper } from './base/DropdownToolWrapper.tsx'
import type { ToolClass } from './base/ToolItem.tsx'
import { Camera } from './card/Camera.ts'
import { ComponentClear } from './card/ComponentClear.tsx'
import { Redo, Undo } from './card/historyItems.ts'
import { Selector } from './card/Selector.ts'
import { ViewZoom } from './card/ViewZoom.tsx'
import * as view from './card/viewItems.ts'
import { DrawingStyle } from './pen/DrawingStyle.tsx'
import { PenProperty } from './pen/PenProperty.tsx'
import { Eraser, Highlighter, Pen } from './pen/penItems.ts'
import { Shapes } from './shapes/Shapes.tsx'
import { ALIGNMENT_ITEMS } from './style/alignmentItems.ts'
import { ComponentBorderStyle } from './style/ComponentBorderStyle.tsx'
import { ComponentBorderWidth } from './style/ComponentBorderWidth.tsx'
import { ComponentFill } from './style/ComponentFill.tsx'
import { ComponentOutline } from './style/ComponentOutline.ts'
import { ComponentProperty } from './style/ComponentProperty.tsx'
import { ComponentTransparency } from './style/ComponentTransparency.tsx'
import * as revealer from './style/revealerItems.tsx'
import { Text } from './text/Text.ts'
import { TextBackgroundColor, TextColor } from './text/TextColor.tsx'
import { TextMath } from './text/TextMath.tsx'
import * as text from './text/textItems.ts'

/** An item, a spacer, or a group of entries. */
export type ToolEntry = ToolClass | '-' | readonly ToolEntry[]

/** Sections of entries. A group without a visible item isn't drawn. */
export type ToolLayout = readonly (readonly ToolEntry[])[]

const PenOptions = DropdownToolWrapper({
  options: [Pen, Highlighter],
  sticky: true,
  hasSplit: true,
  dropdownWrapperCls: 'pen-options-dropdown',
})

/** Asked when a bar is made, as who is signed in decides what it offers. */
export function topTools(): ToolLayout {
  return [
    [[view.Insert], [Selector, Shapes, Text], [PenOptions, Eraser], [Camera], [view.Embeddable], [ComponentClear]],
    [[view.Collaboration, view.ToggleToolText], [view.ToggleHeader]],
  ]
}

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
    [text.TextStyleBold, text.TextStyleItalic, text.TextStyleUnderline, text.TextStyleStrikethrough],
    [TextColor, TextBackgroundColor],
    [text.TextAlignLeft, text.TextAlignCenter, text.TextAlignRight],
    [text.TextListBullet, text.TextListOrdered],
    [TextMath],
    [text.TextStyleSubscript, text.TextStyleSuperscript],
    [text.TextIndent, text.TextOutdent],
    [[DrawingStyle]],
  ],
  [
    [view.ViewReset, view.ViewZoomIn, view.ViewZoomOut],
    [Undo, Redo],
  ],
]

export const WHITEBOARD_TOOLS: ToolLayout = [
  [[view.CarouselToggle, Selector, Shapes, Text, PenProperty, ComponentProperty]],
  [[ViewZoom, view.ViewReset, Undo, Redo]],
]
