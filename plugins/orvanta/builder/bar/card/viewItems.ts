/*
 * Declares bar buttons for side panels, the view's scale and the look of the bar itself. They are
 * `ToolItem`s given an icon, a text and an action, and leave the click to that base class; only
 * the header toggle adds a step of its own. Some are limited to the online app by a condition on
 * the bar's facts.
 */
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_ACTION, type ToolAction } from '#lesson/commands/TOOL_ACTION.ts'
import { defineTool } from '../base/defineTool.ts'
import { type BarFacts, type ToolButtonProps, ToolItem } from '../base/ToolItem.tsx'

const { tools } = lang
/**
 * A missing `isLocalApp` counts as online. `LocalInsert` has the opposite condition, so of the two
 * insert buttons just one is offered.
 */
const isOnline = ({ isLocalApp }: BarFacts) => !isLocalApp
/**
 * Typing the action as `ToolAction` makes a misspelt action name a compile error.
 */
const item = (iconCls: string, text: string, action: ToolAction) => ({ iconCls, text, action })

export const Insert = defineTool(
  ToolItem,
  'Insert',
  item('p-icon-insert-resource', tools.insert, 'TOGGLE_INSERT_PANEL'),
  isOnline,
)
export const Embeddable = defineTool(
  ToolItem,
  'Embeddable',
  item('p-icon-chain', tools.embeddable, 'TOGGLE_EMBEDDABLE'),
  isOnline,
)
export const Collaboration = defineTool(
  ToolItem,
  'Collaboration',
  item('p-icon-user-group', tools.collaboration, 'TOGGLE_COLLABORATION_PANEL'),
  isOnline,
)
export const ViewReset = defineTool(ToolItem, 'ViewReset', item('p-icon-zoom-reset', tools.view.reset, 'VIEW_RESET'))
export const ViewZoomIn = defineTool(ToolItem, 'ViewZoomIn', {
  ...item('p-icon-search-plus', tools.view.zoomIn, 'VIEW_ZOOM_IN'),
  repeats: true,
})
export const ViewZoomOut = defineTool(ToolItem, 'ViewZoomOut', {
  ...item('p-icon-search-minus', tools.view.zoomOut, 'VIEW_ZOOM_OUT'),
  repeats: true,
})

export class ToggleToolText extends defineTool(
  ToolItem,
  'ToggleToolText',
  item('p-icon-label-toggle', tools.toggleText, 'TOGGLE_TOOL_TEXT'),
) {
  override getButtonProps(): ToolButtonProps {
    // `Boolean` matters here: React leaves out an undefined aria attribute but writes `false`, so
    // the button is still announced as a switch when `showText` is missing.
    return { className: 'mod-switch', 'aria-pressed': Boolean(this.props.showText) }
  }
}

export class CarouselToggle extends defineTool(
  ToolItem,
  'CarouselToggle',
  item('p-icon-tool-carousel', tools.toggleCarousel, 'TOGGLE_CAROUSEL'),
) {
  override getButtonProps(): ToolButtonProps {
    return { disabled: false }
  }
}

/**
 * The collapsed flag is the button's own state and only turns the arrow. It starts out unset,
 * which counts as expanded.
 */
export class ToggleHeader extends ToolItem<object, { isCollapsed?: boolean }> {
  static override toolName = 'ToggleHeader'
  static override defaultProps = {
    ...ToolItem.defaultProps,
    text: tools.toggleHeader,
    tooltip: tools.toggleHeaderTT,
    action: TOOL_ACTION.TOGGLE_HEADER,
  }

  override getIconCls(): string {
    return this.state.isCollapsed ? 'p-icon-angle-double-down' : 'p-icon-angle-double-up'
  }

  override handleButtonDidClick(): void {
    // The update builds on the previous state, so two clicks before a redraw cancel out instead of
    // both setting the same value.
    this.setState(({ isCollapsed }) => ({ isCollapsed: !isCollapsed }))
    // Carries the click on to the base class; without it the arrow would turn and nothing else
    // would happen.
    super.handleButtonDidClick()
  }
}
