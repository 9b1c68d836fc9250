/*
 * Draws a dropdown with one percentage control for the view's scale. `viewScale` comes in as a
 * factor and is shown as a percentage; each change goes out through `onClick` as `zoomValue`,
 * again a factor. The item keeps no scale of its own, so the control moves only once a new
 * `viewScale` is passed in.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { IncrementDecrementScaler } from '#ui-kit/controls/IncrementDecrementScaler.tsx'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { DropdownSection } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { limitZoom, ZOOM } from './zoom.ts'

export class ViewZoom extends DropdownToolItem {
  static override toolName = 'ViewZoom'
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-search',
    text: lang.tools.view.zoom,
    action: TOOL_ACTION.VIEW_ZOOM_CHANGE,
    dropdownWrapperCls: 'zoom-dropdown',
    preferTopAlign: true,
    disposedOnSelect: false,
  }

  override getButtonProps(): ToolButtonProps {
    // Enabled whatever the bar's props say.
    return { disabled: false }
  }

  override renderDropdownContent(): ReactNode {
    const { viewScale = 1, text, onClick } = this.props
    // Limited here because a step of a tenth can overshoot the range: 750% stepped up gives 825,
    // so 8.25, which becomes 8.
    const zoomTo = (percent: number) => onClick?.(this, false, { zoomValue: limitZoom(percent / 100) })
    return (
      <DropdownSection title={text}>
        <IncrementDecrementScaler
          min={ZOOM.min * 100}
          max={ZOOM.max * 100}
          value={Math.round(viewScale * 100)}
          valueSuffix="%"
          showValue
          showIncrementControls
          disableIncrement={viewScale >= ZOOM.max}
          disableDecrement={viewScale <= ZOOM.min}
          onIncrement={(percent) => zoomTo(percent * (1 + ZOOM.step))}
          onDecrement={(percent) => zoomTo(percent * (1 - ZOOM.step))}
          onRangeChange={zoomTo}
        />
      </DropdownSection>
    )
  }
}
