// Kept for its names: nothing in the product uses this file.

import './presenter-toolbar.css'
import clsx from 'clsx'
import { Observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { BuilderToolsBar } from '#builder/bar/BuilderToolsBar.tsx'
import { createToolButtonGroup } from '#builder/bar/base/createToolButtonGroup.tsx'
import type { ToolClass } from '#builder/bar/base/ToolItem.tsx'
import { Camera } from '#builder/bar/card/Camera.ts'
import { ComponentClear } from '#builder/bar/card/ComponentClear.tsx'
import { Redo, Undo } from '#builder/bar/card/historyItems.ts'
import { Selector } from '#builder/bar/card/Selector.ts'
import type { ToolLayout } from '#builder/bar/layouts.ts'
import { Pen } from '#builder/bar/pen/penItems.ts'
import { ToolboxDropdown } from '#builder/toolbox/ToolboxDropdown.ts'
import { hasExclusiveContent } from '#lesson/model/cardKinds.ts'
import { Poll } from './Poll.tsx'
import { AddCard, NavigateNext, NavigatePrevious, type PresenterToolProps, ShareCard } from './presenterTools.tsx'

const Navigation = createToolButtonGroup({
  tools: [NavigatePrevious, NavigateNext],
  wrapperCls: 'navigation-container',
})
export const History = createToolButtonGroup({ tools: [Undo, Redo], wrapperCls: 'undo-redo-container' })

/**
 * Each inner list is one section of the bar: first the tools for working, then undo and redo. An
 * entry within a section is either a list of tool classes or a single class, as Navigation and
 * Poll are.
 */
const TOOLS: ToolLayout = [
  [[AddCard], Navigation, [Selector, Camera, ToolboxDropdown, ShareCard], Poll, [Pen, ComponentClear]],
  [History],
]
/**
 * Leaves out what adds, shares or clears, along with polls and history.
 */
const PREVIEW_TOOLS: ToolLayout = [[Navigation, [Selector], [Pen]]]

/** The builder's kind of bar for a view that presents: cards, sending and polls. */
export class PresenterToolbar extends BuilderToolsBar<PresenterToolProps & { tools?: ToolLayout }> {
  /**
   * A read-only bar disables all its tools. Otherwise just the two that put something on the card
   * are disabled, when its content tolerates nothing beside it. The names must match the static
   * toolName of those classes.
   */
  override shouldDisableTool({ toolName }: ToolClass): boolean {
    const addsToCard = toolName === 'Camera' || toolName === 'ToolboxDropdown'
    return Boolean(this.props.readOnly) || (addsToCard && hasExclusiveContent(this.props.selectedCard))
  }

  /**
   * Hands the session and the flags of sending on to the tools: Poll and ShareCard read the
   * manager, and ShareCard the flags. A further prop that a presenter's tool needs has to be added
   * here, and it wins over the base's prop of the same name.
   */
  override getToolProps(tool: ToolClass): object {
    const { isWhiteboard, isLocalApp, isPreviewMode, presenterSessionManager } = this.props
    const { sharingCardToStudent, sharingCardToGroup, sharingCardFailed, sharingCardSuccess } = this.props
    return {
      ...super.getToolProps(tool),
      ...{ isWhiteboard, isLocalApp, isPreviewMode, presenterSessionManager, isPresenter: true },
      ...{ sharingCardToStudent, sharingCardToGroup, sharingCardFailed, sharingCardSuccess },
    }
  }

  override render(): ReactNode {
    // The tools prop replaces the usual layout, but a preview ignores it.
    const { wrapperCls, isPreviewMode, tools = TOOLS, presenterSessionManager: manager } = this.props
    return (
      <div className={clsx(wrapperCls, 'ov-tools-bar mod-space-between presenter-toolbar')}>
        <Observer>
          {() => {
            // Read inside the Observer's function so that this Observer tracks it; a read outside
            // would not be tracked here.
            const code = manager?.state.sessionCode
            return code ? <div className="toolbar-session-code session-code">{code}</div> : null
          }}
        </Observer>
        <div className="toolbar-inner">{this.renderToolbarSections(isPreviewMode ? PREVIEW_TOOLS : tools)}</div>
      </div>
    )
  }
}
