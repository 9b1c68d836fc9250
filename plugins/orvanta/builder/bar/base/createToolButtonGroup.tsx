// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import type { ToolClass, ToolItemProps } from './ToolItem.tsx'

/** Several items as one entry of a layout, in a group with a class of its own. */
export function createToolButtonGroup({ tools, wrapperCls }: { tools: ToolClass[]; wrapperCls?: string }): ToolClass {
  return class ToolButtonGroup extends BaseComponent<ToolItemProps> {
    override render(): ReactNode {
      const props = { selectedComponents: [], ...this.props }
      return (
        <div className={clsx('toolbar-button-group', wrapperCls)}>
          {tools.map((Tool) => (
            <Tool key={Tool.toolName} {...props} visible={Tool.shouldDisplay?.(props) ?? true} />
          ))}
        </div>
      )
    }
  }
}
